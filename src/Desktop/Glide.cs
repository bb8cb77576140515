using System.Numerics;
using Strovia.Engine;

namespace Strovia.Desktop;

/// <summary>
/// Carries something evenly from the place of the last step to that of the current one. Steps and pictures don't keep the same
/// time, and without this every few pictures would show no movement at all.
/// </summary>
internal sealed class Glide
{
    private const float Farthest = 1;       // beyond that it was put elsewhere

    private Vec3 before, now;
    private double steppedAt = double.NaN;

    /// <summary>How far it is behind its place in the present picture.</summary>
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
