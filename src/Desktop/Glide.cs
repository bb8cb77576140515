using System.Numerics;
using Strovia.Desktop.Drawing;
using Strovia.Engine;

namespace Strovia.Desktop;

/// <summary>
/// Interpolates a place between the last two steps. Steps and frames have different rates, and without this some frames would show no movement at
/// all.
/// </summary>
internal sealed class Glide
{
    private const float Farthest = 1;       // a longer way is a jump, which isn't interpolated

    private Vec3 before, now;
    private double steppedAt = double.NaN;

    /// <summary>The place of a node in this frame, between two steps.</summary>
    public Matrix3x2 Place(Node node, Vec2 aside = default)
    {
        Matrix3x2 place = PlaceOf(node) * Matrix3x2.CreateTranslation(aside.x, aside.y);
        Vector3 lag = Lag(new(place.M31, place.M32));
        return place * Matrix3x2.CreateTranslation(lag.X, lag.Y);
    }

    /// <summary>Where a node is at the last step.</summary>
    public static Matrix3x2 PlaceOf(Node node)
    {
        Matrix3x2 place = Matrix3x2.Identity;
        for (Node? n = node; n != null; n = n.Parent)
            place *= Matrix3x2.CreateScale(n.LocalScale.x * (n.LocalEuler.y == 0 ? 1 : Forms.Cos(n.LocalEuler.y)),
                n.LocalScale.y) * Matrix3x2.CreateRotation(n.LocalEuler.z * MathF.PI / 180)
                * Matrix3x2.CreateTranslation(n.LocalPosition.x, n.LocalPosition.y);
        return place;
    }

    /// <summary>How far the place in this frame is behind that of the last step.</summary>
    public Vector3 Lag(Vec3 place)
    {
        if (World.GameSeconds != steppedAt)
        {
            float steps = MathF.Max(1, (float)((World.GameSeconds - steppedAt) / World.StepSeconds));
            bool isNew = double.IsNaN(steppedAt) || Vec3.Distance(place, now) > Farthest * steps;
            before = isNew ? place : place - (place - now) / steps;
            steppedAt = World.GameSeconds;
        }
        now = place;
        Vec3 lag = (before - now) * (1 - World.StepShare);
        return new(lag.x, lag.y, lag.z);
    }
}
