namespace Strovia.Game.stage;

/// <summary>Spins around its vertical axis.</summary>
public sealed class Rotate : Component
{
    private const float DegreesPerSecond = 100;

    private Vec3 angle;

    public override void OnStart() => angle = node.LocalEuler;

    public override void OnFrame()
    {
        angle.y = (angle.y + DegreesPerSecond * FrameSeconds * TimeScale) % 360;
        node.LocalEuler = angle;
    }
}
