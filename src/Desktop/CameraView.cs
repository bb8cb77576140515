using System.Numerics;

namespace Strovia.Desktop;

/// <summary>What a camera shows: the middle and the height of the view in world units, and the window it fills.</summary>
internal readonly record struct CameraView(Vector2 Middle, float Height, int PixelsWide, int PixelsHigh)
{
    /// <summary>The view for which scenery is designed: there everything lies where its data says.</summary>
    public const float ReferenceHeight = 7.2f, ReferenceMiddleY = 2.6f;

    /// <summary>Scenery is painted for windows up to this aspect ratio, and up to these distances from the middle of the arena.</summary>
    private const float ReferenceAspect = 16 / 9f, SceneryHalfWidth = 13.8f, SceneryBottom = -4.5f, SceneryTop = 12.7f;

    /// <summary>The view of a camera, limited to the scenery.</summary>
    public static CameraView WithinScenery(Vector2 middle, float height, int pixelsWide, int pixelsHigh)
    {
        float aspect = (float)pixelsWide / pixelsHigh;
        height = Math.Min(height, Math.Min(2 * SceneryHalfWidth / aspect, SceneryTop - SceneryBottom));
        // How far the centre may be from that of the scenery: 0 when all of it is seen, also where rounding gives less.
        const float sceneryCentre = (SceneryTop + SceneryBottom) / 2;
        float maxX = Math.Max(0, SceneryHalfWidth - height * aspect / 2), maxY = Math.Max(0, (SceneryTop - SceneryBottom - height) / 2);
        return new(new(Math.Clamp(middle.X, -maxX, maxX), Math.Clamp(middle.Y, sceneryCentre - maxY, sceneryCentre + maxY)), height, pixelsWide, pixelsHigh);
    }

    /// <summary>Pixels of the window above and below the scenery; none where they are negative.</summary>
    public (float Above, float Below) Letterbox =>
        (Vector2.Transform(new(0, SceneryTop), WorldToWindow).Y, PixelsHigh - Vector2.Transform(new(0, SceneryBottom), WorldToWindow).Y);

    /// <summary>Parallax: the scale of a layer at this height of the view. The nearer it is, the more it grows.</summary>
    public static float GetLayerScale(float parallax, float viewHeight) => 1 / (1 + parallax * (viewHeight / ReferenceHeight - 1));

    /// <summary>Turns world units, y upward, into window pixels.</summary>
    public Matrix3x2 WorldToWindow => flipY * GetLayerToWindow(1);

    /// <summary>
    /// The same for the units of a layer of scenery, y downward. Parallax 0 is infinitely far, 1 the plane of the fight. A wider window gets a
    /// longer focal length from farther away, so that distant layers fill it too.
    /// </summary>
    public Matrix3x2 GetLayerToWindow(float parallax)
    {
        float focalFactor = Math.Max(1, PixelsWide / (PixelsHigh * ReferenceAspect));
        float scale = PixelsHigh / ReferenceHeight * focalFactor * GetLayerScale(parallax, Height * focalFactor);
        return new(scale, 0, 0, scale, PixelsWide / 2f - parallax * Middle.X * scale,
            PixelsHigh / 2f + (ReferenceMiddleY + parallax * (Middle.Y - ReferenceMiddleY)) * scale);
    }

    private static readonly Matrix3x2 flipY = Matrix3x2.CreateScale(1, -1);
}
