using Strovia.Desktop.Drawing;

namespace Strovia.Desktop.Arenas;

/// <summary>A layer of scenery as tiles; empty places have none. Behind the opaque areas nothing needs to be drawn.</summary>
internal sealed record BakedLayer(float Depth, Picture[] Tiles, SKRect[] Opaque);

/// <summary>The scenery of an arena, baked for a window of that height. It may be made on another thread.</summary>
internal sealed class BakedBackdrop : IDisposable
{
    private const float NearestView = 5.25f, Far = .12f;

    private readonly TileBaker baker = new();

    public BakedBackdrop(Backdrop backdrop, int windowHeight, params string[] faces)
    {
        Layers = [.. Groups(backdrop.Layers).Select(layers => Bake(backdrop, layers, windowHeight / View.ReferenceHeight, faces))];
    }

    public BakedLayer[] Layers { get; }

    /// <summary>The sky is painted onto the layer before it: both hardly move, and drawing a whole window once more is dear.</summary>
    private static IEnumerable<Layer[]> Groups(List<Layer> layers)
    {
        int far = layers.FindLastIndex(layer => layer.Depth <= Far) + 1;
        if (far > 0) yield return [.. layers[..far]];
        foreach (Layer layer in layers.Skip(far)) yield return [layer];
    }

    private BakedLayer Bake(Backdrop backdrop, Layer[] layers, float pixelsPerUnit, string[] faces)
    {
        float p = layers[^1].Depth, width = 6.4f + 7.6f * p;
        var area = new SKRect(-width, -6.2f - 6.5f * p, width, 1 + 3.5f * p);
        using var recorder = new SKPictureRecorder();
        SKCanvas canvas = recorder.BeginRecording(area, useRTree: true);
        var painter = new SceneryPainter(new Pen(canvas), backdrop);
        if (faces.Length == 2) painter.Faces = faces;
        foreach (Layer layer in layers) painter.Draw(layer);
        using SKPicture picture = recorder.EndRecording();
        var (tiles, opaque) = baker.Bake(picture, area, pixelsPerUnit * View.Zoom(p, NearestView));
        return new(p, tiles, opaque);
    }

    public void Dispose() => baker.Dispose();
}
