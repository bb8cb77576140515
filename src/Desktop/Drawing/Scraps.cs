namespace Strovia.Desktop.Drawing;

/// <summary>
/// Paths and shaders that are only needed while a picture is painted. The garbage collector would free them too late, for it doesn't see how large
/// they are, or too early, while Skia still reads them. So they are disposed when the painting ends. Code that keeps one longer copies it.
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
