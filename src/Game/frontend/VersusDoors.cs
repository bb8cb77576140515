namespace Strovia.Game.frontend;

/// <summary>Moves both halves of the versus screen by the clips "close" and "open"; the star falls in when they meet.</summary>
public sealed class VersusDoors : Component
{
    private const float Way = 1000, Met = .7f, Rise = 200;

    private readonly List<(Rect Part, int Side)> halves = [];

    public override void OnCreate()
    {
        Node canvas = node.Root.Find("Canvas");
        foreach (var (side, sign) in new[] { ("Left", -1), ("Right", 1) })
        {
            halves.Add((canvas.Find("set" + side).Get<Rect>(), sign));
            halves.Add((node.Find("door" + side).Get<Rect>(), sign));
            halves.Add((node.Find("char" + side).Get<Rect>(), sign));
        }
        Pose();
    }

    public override void OnFrame() => Pose();

    private void Pose()
    {
        Animator animator = Get<Animator>();
        float time = Math.Clamp(animator.Time, 0, 1);
        bool isOpening = animator.Clip == "open";
        float met = Math.Min(1, time / Met), away = isOpening ? time * time * (3 - 2 * time) : (1 - met) * (1 - met);
        foreach ((Rect part, int side) in halves) part.Position = new(side * Way * away, 0);
        float late = Math.Clamp((time - Met) / (1 - Met), 0, 1);
        float size = isOpening ? 1 - Math.Min(1, time * 3) : late == 0 ? 0 : 2.4f - 1.4f * late;
        node.Find("star").LocalScale = new(size, size, 1);
        node.Find("rule").Get<Rect>().Position = new(0, Rise * (isOpening ? time : 1 - late));
    }
}
