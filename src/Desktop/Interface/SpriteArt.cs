using Strovia.Desktop.Drawing;
using Strovia.Desktop.Fighters;
using Strovia.Engine;
using Strovia.Game.ui;

namespace Strovia.Desktop.Interface;

/// <summary>Draws the pictures that screens name by sheet and name.</summary>
internal static partial class SpriteArt
{
    private static readonly HashSet<Sprite> unknown = [];

    /// <summary>Fills a box with the picture; its white parts take the tint.</summary>
    public static void Draw(Pen pen, Sprite sprite, float width, float height, SKColor tint)
    {
        float x = width / 2, y = height / 2, radius = MathF.Min(width, height) / 2;
        if (sprite.Sheet == "icons" && sprite.Name == "logo") Icons.Logo(pen, x, height * .7f, width / 700);
        else if (sprite.Sheet == "icons" && Icons.Has(sprite.Name)) Icons.Draw(pen, sprite.Name, x, y, radius, tint);
        else if (sprite.Name.StartsWith("iconType", StringComparison.Ordinal) && int.TryParse(sprite.Name[8..], out int type) && type < Tones.TypeNames.Length)
            new ControlArt(pen).TypeBadge(Tones.TypeNames[type], x, y, radius * .92f);
        else if (Fighter(sprite.Name, "pic") is { } head) DrawHead(pen, head, x, y, MathF.Max(width, height) * 1.04f);
        else if (unknown.Add(sprite)) Services.Log.Error($"There is no picture {sprite.Name} in {sprite.Sheet}.");
    }

    static partial void DrawHead(Pen pen, Fighter fighter, float x, float y, float side);

    /// <summary>The fighter of a name like "picSteve_skin1".</summary>
    private static Fighter? Fighter(string name, string prefix)
    {
        if (!name.StartsWith(prefix, StringComparison.Ordinal)) return null;
        string[] parts = name[prefix.Length..].Split("_skin");
        Fighter? fighter = Fighters.Fighter.All.Find(f => f.Id == parts[0]);
        return fighter != null && parts.Length > 1 && int.TryParse(parts[1], out int skin) ? fighter.Skin(skin) : fighter;
    }
}
