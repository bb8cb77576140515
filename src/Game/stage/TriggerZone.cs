namespace Strovia.Game.stage;

/// <summary>A rectangle around its node that detects fighters.</summary>
public abstract class TriggerZone : Component
{
    public Vec2 Size;

    protected bool Contains(GameObj fighter)
    {
        Vec3 offset = fighter.Position - node.Position;
        return Math.Abs(offset.x) < Size.x / 2 && Math.Abs(offset.y) < Size.y / 2;
    }
}
