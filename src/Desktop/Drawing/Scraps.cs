namespace Strovia.Desktop.Drawing;

/// <summary>
/// Outlines and shades that nobody needs once a picture is painted. Left to the collector, they would go long after, for it doesn't see how
/// large they are, or too early, while the drawing library still reads them. So they are held here until the painting ends in which they
/// were made. Whoever keeps one longer copies it.
/// </summary>
internal sealed class Scraps : IDisposable
{
    [ThreadStatic] private static Scraps? open;

    private readonly List<SKObject> things = [];
    private readonly Scraps? outer = open;

    public Scraps() => open = this;

    public static T Keep<T>(T thing) where T : SKObject
    {
        open?.things.Add(thing);
        return thing;
    }

    public void Dispose()
    {
        open = outer;
        things.ForEach(static thing => thing.Dispose());
    }
}
