using System.Numerics;

namespace Strovia.Desktop.Drawing;

/// <summary>
/// Large things that always lie askew are painted that way and drawn upright: where the processor draws, turning them takes it thrice as long.
/// </summary>
internal static class Askew
{
    /// <summary>In degrees, as canvases count them.</summary>
    public static float TurnOf(in Matrix3x2 place) => MathF.Round(MathF.Atan2(place.M12, place.M11) * 180 / MathF.PI, 1);

    /// <summary>The place of a picture that was painted with this turn.</summary>
    public static Matrix3x2 Without(float turn, in Matrix3x2 place) => Matrix3x2.CreateRotation(-turn * MathF.PI / 180) * place;

    /// <summary>What an area reaches over when it is turned.</summary>
    public static SKRect Around(float turn, SKRect area) => SKMatrix.CreateRotationDegrees(turn).MapRect(area);
}
