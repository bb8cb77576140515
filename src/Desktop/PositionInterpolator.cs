using System.Numerics;
using Strovia.Desktop.Drawing;
using Strovia.Engine;

namespace Strovia.Desktop;

/// <summary>
/// Interpolates a position between the last two steps. Steps and frames have different rates, and without this some frames would show no movement
/// at all.
/// </summary>
internal sealed class PositionInterpolator
{
    private const float MaxStepDistance = 1;        // longer moves aren't interpolated

    private Vec3 previousPosition, currentPosition;
    private double lastStepAt = double.NaN;

    /// <summary>The transform of a node in this frame.</summary>
    public Matrix3x2 GetInterpolatedTransform(Node node, Vec2 offset = default)
    {
        Matrix3x2 transform = GetWorldTransform(node) * Matrix3x2.CreateTranslation(offset.x, offset.y);
        Vector3 lag = GetInterpolationOffset(new(transform.M31, transform.M32));
        return transform * Matrix3x2.CreateTranslation(lag.X, lag.Y);
    }

    /// <summary>At the last step.</summary>
    public static Matrix3x2 GetWorldTransform(Node node)
    {
        Matrix3x2 transform = Matrix3x2.Identity;
        for (Node? n = node; n != null; n = n.Parent)
            transform *= Matrix3x2.CreateScale(n.LocalScale.x * (n.LocalEuler.y == 0 ? 1 : Shapes.CosDegrees(n.LocalEuler.y)),
                n.LocalScale.y) * Matrix3x2.CreateRotation(n.LocalEuler.z * MathF.PI / 180)
                * Matrix3x2.CreateTranslation(n.LocalPosition.x, n.LocalPosition.y);
        return transform;
    }

    /// <summary>From the position at the last step to that in this frame.</summary>
    public Vector3 GetInterpolationOffset(Vec3 position)
    {
        if (World.SteppedSeconds != lastStepAt)
        {
            float steps = MathF.Max(1, (float)((World.SteppedSeconds - lastStepAt) / World.StepSeconds));
            bool isTeleported = double.IsNaN(lastStepAt) || Vec3.Distance(position, currentPosition) > MaxStepDistance * steps;
            previousPosition = isTeleported ? position : position - (position - currentPosition) / steps;
            lastStepAt = World.SteppedSeconds;
        }
        currentPosition = position;
        Vec3 lag = (previousPosition - currentPosition) * (1 - World.StepFraction);
        return new(lag.x, lag.y, lag.z);
    }
}
