#pragma warning disable CS8981 // its name is older than the rule
namespace Strovia.Game.ui;

/// <summary>Which button does what, in a row that ends at the lower right: signs of the gamepad, or keys while the keyboard is in use.</summary>
public static class btnHint
{
    private const float Bottom = 688, Right = 1256, Radius = 16, Sign = 37, LetterWidth = 9.7f, Gap = 18;

    public static void Build(Kit screen, params (string Key, string Term)[] hints) => Build(screen.Bottom, Bottom, hints);

    /// <summary>The same at another height.</summary>
    public static void Build(Kit edge, float y, params (string Key, string Term)[] hints) =>
        Build(edge, y, hints, [.. hints.Select(hint => Kit.LettersIn(edge.TextOf(hint.Term)))]);

    /// <summary>The same where another language can be chosen: its words have room too.</summary>
    public static void BuildForAll(Kit screen, params (string Key, string Term)[] hints) =>
        Build(screen.Bottom, Bottom, hints, [.. hints.Select(static hint => Services.Locale.InAllLanguages(hint.Term).Max(Kit.LettersIn))]);

    private static void Build(Kit edge, float y, (string Key, string Term)[] hints, float[] letters)
    {
        float[] widths = [.. letters.Select(static count => count * LetterWidth)];
        float left = Right + Gap - widths.Sum(width => Sign + width + Gap);
        Kit row = edge.Right.Group("keyHints", left, y - 22, Right - left, 30);
        for (int i = 0; i < hints.Length; i++)
        {
            Skin key = row.Key(hints[i].Term + "Key", left + Radius, y - 5.5f, Radius, hints[i].Key);
            key.node.Add(new HLShowButton { Button = hints[i].Key });
            row.Text(hints[i].Term, left + Sign, y, widths[i], 18, style: TextStyle.Body);
            left += Sign + widths[i] + Gap;
        }
    }
}
