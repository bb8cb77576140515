namespace Strovia.Game.fight;

/// <summary>
/// A rectangle that hits or can be hit: a child of a fight object, placed frame by frame. Its node's place is its middle and its
/// scale its size, both in the owner's units. A size of 0 puts it out of play. It lives from one game frame to another, not for a
/// number of frames, so that a hit-stop can hold it and a jump back in time finds it as it was.
/// </summary>
public abstract class Box : Component
{
    private const float SizeGrid = 0.05f, Nothing = 0.01f;

    /// <summary>The game frames in which it takes part; 0 for no limit.</summary>
    public int startFrame, endFrame;

    public GameObj Owner { get; protected set; }
    public bool IsActive => node.LocalScale.x > Nothing;

    /// <summary>Enters the box into the list of its kind.</summary>
    public abstract void init();

    public override void OnCreate() => init();

    public void Put(float x, float y, float w, float h)
    {
        init();
        node.LocalPosition = new(x, y, 0);
        node.LocalScale = new(w, h, Nothing);
    }

    public void Hide() => node.LocalScale = default;

    protected void SnapSize()
    {
        node.LocalEuler = default;
        Vec3 size = node.LocalScale;
        node.LocalScale = new(FixedMath.Snap(size.x, SizeGrid), FixedMath.Snap(size.y, SizeGrid), size.z);
    }

    protected bool TakeOwner()
    {
        if (!Exists(Owner)) Owner = node.InParents<GameObj>();
        return Exists(Owner) && Owner.Enabled;
    }

    /// <summary>The middle in the world. Boxes stand upright whatever their owner's turn, and their size takes the owner's scale.</summary>
    protected Vec3 Middle => Owner.node.Position + Node.Turn(
        new(Owner.node.LocalScale.x * node.LocalPosition.x, Owner.node.LocalScale.y * node.LocalPosition.y, 0), Owner.node.LocalEuler.z);

    protected Vec2 Size => new(node.LocalScale.x * Owner.scale, node.LocalScale.y * Owner.scale);
}
