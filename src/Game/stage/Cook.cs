namespace Strovia.Game.stage;

/// <summary>A cook in the background who ducks behind his counter while a fighter flies past.</summary>
public sealed class Cook : Component
{
    private const float Depth = 0.9f, Speed = 0.15f;

    private Vec3 home;

    public override void OnCreate() => home = node.LocalPosition;

    public override void OnStep()
    {
        Vec3 target = Get<AreaSpecial>().isHit() ? home - new Vec3(0, Depth) : home;
        node.LocalPosition += (target - node.LocalPosition) * Speed;
    }
}
