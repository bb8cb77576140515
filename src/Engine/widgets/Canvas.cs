namespace Strovia.Engine;

/// <summary>A surface with controls over the scene. Higher orders lie on top, of equal ones the one shown last.</summary>
public sealed class Canvas : Component
{
    private static readonly List<Canvas> shown = [];

    public int Order
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            if (shown.Remove(this)) Insert();
        }
    }

    public CanvasDepth Depth;

    /// <summary>Its node is a place in the scene. Whatever lies on it keeps its size on the screen and never leaves the window.</summary>
    public bool IsInScene;

    /// <summary>In a scene: the room that it takes above its place, in units of the interface, and how far the picture raises it out of others.</summary>
    public Vec2 Size;
    public float Raised;

    /// <summary>What lies on it begins so far above its place, in units of the interface: room for what points at the place.</summary>
    public float Lift;

    /// <summary>So near to the top of the window its place comes, in units of the interface: it tells who is above it.</summary>
    public float Headroom = 34;

    /// <summary>What lies on it belongs to a scene behind it: it is there at once and doesn't slide in.</summary>
    public bool IsPartOfScene;

    /// <summary>Nothing else hears the pointer, the keys or a gamepad while this canvas is shown.</summary>
    public bool TakesAllInput;

    /// <summary>All canvases on display, the lowest first.</summary>
    public static IReadOnlyList<Canvas> Shown => shown;

    public static bool IsInputTaken
    {
        get
        {
            foreach (Canvas c in shown)
                if (c.TakesAllInput) return true;
            return false;
        }
    }

    /// <summary>Canvases within canvases are laid out by the outer one.</summary>
    public bool IsInner => node.Parent?.InParents<Canvas>() != null;

    /// <summary>Real seconds at which it was shown last.</summary>
    public double ShownAt { get; private set; }

    public override void OnEnable()
    {
        ShownAt = World.RealSeconds;
        Insert();
        if (!IsInner) Layout.PlaceAll(this);                // whoever starts or copies something below finds it in its place
    }

    private void Insert()
    {
        int at = shown.Count;
        while (at > 0 && shown[at - 1].Order > Order) at--;
        shown.Insert(at, this);
    }

    public override void OnDisable() => shown.Remove(this);
}
