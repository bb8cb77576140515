namespace Strovia.Engine;

/// <summary>A picture or a filled shape on a canvas.</summary>
public sealed class Image : Component
{
    public Sprite? Sprite;
    public Rgba Color = Rgba.White;
    /// <summary>How much of the picture is shown, 0 to 1, from the left or from below.</summary>
    public float Fill = 1;
    public bool FillUpwards, Mirrored;
    public bool BlocksPointer = true;
    /// <summary>It is still being painted, so its place was empty when it was to be seen last. Before that nobody has painted it.</summary>
    public bool IsMissing = Scenery.HasPainter;
}
