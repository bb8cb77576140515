using System.Numerics;

namespace Strovia.Desktop.Drawing;

/// <summary>
/// Large pictures that are always tilted are baked tilted and drawn upright: software rendering takes three times as long for a rotated picture.
/// </summary>
internal static class Askew
{
    /// <summary>The rotation of a transform, in degrees as Skia counts them.</summary>
    public static float TurnOf(in Matrix3x2 place) => MathF.Round(MathF.Atan2(place.M12, place.M11) * 180 / MathF.PI, 1);

    /// <summary>The transform for a picture that was baked with this rotation.</summary>
    public static Matrix3x2 Without(float turn, in Matrix3x2 place) => Matrix3x2.CreateRotation(-turn * MathF.PI / 180) * place;

    /// <summary>The bounding box of the rotated area.</summary>
    public static SKRect Around(float turn, SKRect area) => SKMatrix.CreateRotationDegrees(turn).MapRect(area);
}
