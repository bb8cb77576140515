namespace Strovia.Game.stage;

/// <summary>A cook in the background who ducks behind his counter while a fighter flies past.</summary>
public sealed class Cook : Component
{
    private const float DuckDepth = 0.9f, Easing = 0.15f;

    private Vec3 standingPos;

    public override void OnCreate() => standingPos = node.LocalPosition;

    public override void OnStep()
    {
        Vec3 targetPos = Get<AreaSpecial>().isHit() ? standingPos - new Vec3(0, DuckDepth) : standingPos;
        node.LocalPosition += (targetPos - node.LocalPosition) * Easing;
    }
}
