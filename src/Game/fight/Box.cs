namespace Strovia.Game.fight;

/// <summary>
/// A rectangle that hits or can be hit: a child of a fight object, placed frame by frame. Place and size are plain numbers in the
/// owner's units, x forward. A size of 0 puts it out of play. It lives from one game frame to another, not for a number of frames,
/// so that a hit-stop can hold it and a jump back in time finds it as it was.
/// </summary>
public abstract class Box : Component
{
    private const float SizeGrid = 0.05f, Nothing = 0.01f;

    /// <summary>Middle and size.</summary>
    public float x, y, w, h;
    /// <summary>The game frames in which it takes part; 0 for no limit.</summary>
    public int startFrame, endFrame;

    public GameObj Owner { get; private set; } = null!;
    public bool IsActive => w > Nothing;

    /// <summary>The middle in the world.</summary>
    public Vec3 Middle => Owner.node.ToWorld(new(x, y));
    /// <summary>The size in the world. Boxes stand upright whatever their owner's turn.</summary>
    public Vec2 Size => new(w * Owner.scale, h * Owner.scale);

    /// <summary>Enters the box into the list of its kind.</summary>
    public abstract void init();

    public override void OnCreate() => init();

    public void Put(float x, float y, float w, float h)
    {
        init();
        (this.x, this.y, this.w, this.h) = (x, y, w, h);
    }

    public void Hide() => w = h = 0;

    /// <summary>0 for the main box of its owner, 1 for the second.</summary>
    internal abstract int Number { get; }

    internal void Keep(FightImage image) =>
        image.Value(ref x).Value(ref y).Value(ref w).Value(ref h).Value(ref startFrame).Value(ref endFrame);

    protected void SnapSize() => (w, h) = (FixedMath.Snap(w, SizeGrid), FixedMath.Snap(h, SizeGrid));

    protected bool TakeOwner()
    {
        if (!Exists(Owner) && node.InParents<GameObj>() is { } owner) Owner = owner;
        return Exists(Owner) && Owner.Enabled;
    }
}
