namespace Strovia.Engine;

public sealed class Text : Component
{
    public string Value = "";
    public Rgba Color = Rgba.White;
    public float Size = 22;
    public Align Align = Align.Center;
    /// <summary>Style of the widget kit: "headline", "button", "label", "body", "small", "giant".</summary>
    public string Style = "label";
    /// <summary>Too long texts go on in the next line instead of being squeezed.</summary>
    public bool Wrap;
}
