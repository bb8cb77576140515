namespace Strovia.Game.match;

/// <summary>Puts heads of fighters into frames of their type's colour. It remembers them, since the panels ask in every step.</summary>
public sealed class Portraits
{
    private const string Object = "char";

    private readonly Dictionary<string, (Sprite Picture, Rgba Colour)> known = new(StringComparer.Ordinal);

    /// <param name="fighter">A fighter's id with or without his skin, a team entry, or the name of his object.</param>
    public void Show(Node frame, string fighter)
    {
        if (frame == null || string.IsNullOrEmpty(fighter)) return;
        if (!known.TryGetValue(fighter, out var portrait)) known[fighter] = portrait = Find(fighter);
        frame.Get<Image>().Sprite = portrait.Picture;
        frame.Get<Skin>().Color = portrait.Colour;
    }

    private static (Sprite, Rgba) Find(string fighter)
    {
        string id = fighter.Split(' ')[0];
        if (id.StartsWith(Object, StringComparison.Ordinal)) id = id[Object.Length..];
        return (Global.GetPortrait(id), Tones.OfType(new CharInfo(id).type));
    }
}
