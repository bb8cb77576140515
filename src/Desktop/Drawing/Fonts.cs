using Strovia.Engine;

namespace Strovia.Desktop.Drawing;

/// <summary>The two families of lettering: a fat one for headlines, a round one for everything else.</summary>
internal static class Fonts
{
    private static readonly Lazy<SKTypeface> headline = new(() => Load("TitanOne")), body = new(() => Load("Baloo2"));

    /// <summary>The headline font lacks many signs; a text that needs one of them is set in the other font as a whole.</summary>
    public static SKTypeface For(string text, bool isBody) =>
        !isBody && headline.Value.ContainsGlyphs(text) ? headline.Value : body.Value;

    public static bool HeadlineHas(int sign) => headline.Value.ContainsGlyph(sign);

    private static SKTypeface Load(string name)
    {
        string file = ContentFiles.Full($"fonts/{name}.ttf");
        if (SKTypeface.FromFile(file) is { } font) return font;
        Services.Log.Error($"There is no font {file}; another one takes its place.");
        return SKTypeface.Default;
    }
}
