namespace Strovia.Engine;

/// <summary>
/// A text on a canvas. One that is too long for its rectangle is condensed, then set in a smaller size; with <see cref="Wrap"/> it is broken into
/// lines first.
/// </summary>
public sealed class Text : Component
{
    public string Value = "";
    public Rgba Color = Rgba.White;
    public float FontSize = 22;
    public Align Align = Align.Center;
    public TextStyle Style = TextStyle.Label;
    public bool Wrap;
    /// <summary>A picture before the first letter, as high as the capitals.</summary>
    public Sprite? Icon;
}
