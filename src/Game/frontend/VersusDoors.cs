namespace Strovia.Game.frontend;

/// <summary>Moves both halves of a versus screen by the clips "close" and "open"; the star falls in when they meet.</summary>
public sealed class VersusDoors : Component
{
    private const float Way = 1000, Met = .7f, Rise = 200;
    private const int QuietStep = 150;

    private int steps;

    /// <summary>What moves with the left door, with the right one, and what comes down from above.</summary>
    public string[] Left = ["doorLeft", "charLeft"], Right = ["doorRight", "charRight"], Above = ["rule"];

    /// <summary>Each part with its position when closed, and the way that it moves.</summary>
    private readonly List<(Rect Part, Vec2 Home, Vec2 Way)> halves = [], signs = [];

    /// <summary>How far each of the doors has left its place.</summary>
    public float Opened { get; private set; }

    /// <summary>Builds the two doors, which lie behind everything, and the star between them.</summary>
    public static void BuildSet(Kit screen)
    {
        screen.Set("doorRight", "setRight");
        screen.Set("doorLeft", "setLeft");
    }

    /// <summary>Lets the star be painted in advance.</summary>
    public static void RegisterTemplate() => Templates.Register("versusStar", static () =>
    {
        Kit part = Kit.Part("versusStar", "uiVS");
        part.Node.Add<Canvas>();
        BuildStar(part);
        return part.Node;
    });

    public static void BuildStar(Kit panel)
    {
        Kit star = panel.Group("star", 510, 72, 300, 300);
        star.Image("spark", 510, 72, 300, 300, Kit.StudioSheet, "versus").node.SetSiblingIndex(0);
        star.Text("txtVS", 660, 254, 260, 92, Align.Center, TextStyle.Headline).node.LocalEuler = new(0, 0, 7);
    }

    public override void OnCreate()
    {
        Node canvas = node.Root.Part("Canvas");
        AddTo(halves, [canvas.Part<Rect>("setLeft"), .. PartsOf(Left)], new(-Way, 0));
        AddTo(halves, [canvas.Part<Rect>("setRight"), .. PartsOf(Right)], new(Way, 0));
        AddTo(signs, PartsOf(Above), new(0, Rise));
        Pose();
    }

    private IEnumerable<Rect> PartsOf(string[] names) => names.Select(name => node.Part<Rect>(name));

    private static void AddTo(List<(Rect, Vec2, Vec2)> list, IEnumerable<Rect> parts, Vec2 way)
    {
        foreach (Rect part in parts) list.Add((part, part.Position, way));
    }

    public override void OnStart() => Common.PlaySound("doorsClose");
    public override void OnFrame() => Pose();

    /// <summary>Prepares the music of the result screen while the doors are closed, since there is no time for it at the knock-out.</summary>
    public override void OnStep()
    {
        if (++steps == QuietStep) Common.PrepareMusic("bgmWinLose");
    }

    private void Pose()
    {
        Animator animator = Get<Animator>();
        float time = Math.Clamp(animator.Time, 0, 1);
        bool isOpening = animator.Clip == "open";
        float met = Math.Min(1, time / Met), away = isOpening ? time * time * (3 - 2 * time) : (1 - met) * (1 - met);
        Opened = Way * away;
        foreach ((Rect part, Vec2 home, Vec2 way) in halves) part.Position = home + way * away;
        float late = Math.Clamp((time - Met) / (1 - Met), 0, 1);
        float size = isOpening ? 1 - Math.Min(1, time * 3) : late == 0 ? 0 : 2.4f - 1.4f * late;
        node.Part("star").LocalScale = new(size, size, 1);
        foreach ((Rect part, Vec2 home, Vec2 way) in signs) part.Position = home + way * (isOpening ? time : 1 - late);
    }
}
