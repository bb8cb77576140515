namespace Strovia.Engine;

/// <summary>
/// Gives every control its place. The position of a node on a canvas is measured in canvas units from the lower left corner of
/// the window; 1280 x 720 of them fill a window of that shape, and other shapes get the same area.
/// </summary>
public static class Layout
{
    public static readonly Vec2 ReferenceSize = new(1280, 720);

    /// <summary>Pixels of the window for each canvas unit.</summary>
    public static float PixelsPerUnit
    {
        get
        {
            Vec2 screen = Services.Device.WindowSize;
            return MathF.Sqrt(Math.Max(1, screen.x) / ReferenceSize.x * (Math.Max(1, screen.y) / ReferenceSize.y));
        }
    }

    public static Vec2 ToCanvas(Vec2 pixels) => pixels * (1 / PixelsPerUnit);

    /// <summary>Places everything that is shown. The world does it before and after the callbacks of each frame.</summary>
    public static void PlaceShownCanvases()
    {
        for (int i = 0; i < Canvas.AllShown.Count; i++)
            if (!Canvas.AllShown[i].IsNested) Place(Canvas.AllShown[i], false);
    }

    /// <summary>Places everything on a canvas, hidden things too.</summary>
    public static void PlaceAll(Canvas canvas) => Place(canvas, true);

    private static void Place(Canvas canvas, bool includeHidden)
    {
        Rect canvasRect = canvas.Get<Rect>() ?? canvas.node.Add<Rect>();
        canvasRect.Pivot = default;
        canvasRect.ActualSize = canvas.IsInWorldSpace ? default : Services.Device.WindowSize * (1 / PixelsPerUnit);
        PlaceChildren(canvas.node, canvasRect, includeHidden);
    }

    private static void PlaceChildren(Node node, Rect? parent, bool includeHidden)
    {
        node.Get<Grid>()?.Arrange();
        for (int i = 0; i < node.Children.Count; i++)
        {
            Node child = node.Children[i];
            if (!child.Active && !includeHidden) continue;
            Rect? rect = child.Get<Rect>();
            rect?.Place(parent);
            PlaceChildren(child, rect, includeHidden);
        }
    }
}
