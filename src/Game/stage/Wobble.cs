namespace Strovia.Game.stage;

/// <summary>A part of the arena that swings when it is hit, until the oscillation has faded (a damped spring).</summary>
public sealed class Wobble : Component
{
    private const int Steps = 20;
    private const float TurnEachStep = 1.1f;

    private Vec3 home;
    private int stepsLeft;

    public Vec3 Amplitude;

    public override void OnCreate() => home = node.LocalPosition;

    public void Play() => stepsLeft = Steps;

    public override void OnStep()
    {
        if (stepsLeft == 0) return;
        stepsLeft--;
        node.LocalPosition = home + Amplitude * (DeterministicMath.Cos(TurnEachStep * (Steps - 1 - stepsLeft)) * stepsLeft / Steps);
    }
}
