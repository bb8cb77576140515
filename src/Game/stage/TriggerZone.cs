namespace Strovia.Game.stage;

/// <summary>A rectangle around its node that detects fighters.</summary>
public abstract class TriggerZone : Component
{
    public Vec2 Size;

    protected bool Holds(GameObj f)
    {
        Vec3 way = f.Place - node.Position;
        return Math.Abs(way.x) < Size.x / 2 && Math.Abs(way.y) < Size.y / 2;
    }
}
