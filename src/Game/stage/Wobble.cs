namespace Strovia.Game.stage;

/// <summary>A part of the arena that swings when it is hit, until the oscillation has faded (a damped spring).</summary>
public sealed class Wobble : Component
{
    private const int DurationSteps = 20;
    private const float RadiansPerStep = 1.1f;

    private Vec3 homePos;
    private int stepsLeft;

    public Vec3 Amplitude;

    public override void OnCreate() => homePos = node.LocalPosition;

    public void Play() => stepsLeft = DurationSteps;

    public override void OnStep()
    {
        if (stepsLeft == 0) return;
        stepsLeft--;
        node.LocalPosition = homePos + Amplitude * (DeterministicMath.Cos(RadiansPerStep * (DurationSteps - 1 - stepsLeft)) * stepsLeft / DurationSteps);
    }
}
