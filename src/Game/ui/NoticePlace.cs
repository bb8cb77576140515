namespace Strovia.Game.ui;

/// <summary>
/// Keeps a notice at the lower edge of the window, where it covers nothing that can be pressed. Where the edge is full of buttons, the
/// notice stands above them, if possible also where it hides no text.
/// </summary>
public sealed class NoticePlace : Component
{
    private const float Edge = 14, Aside = 20, Up = 12, Highest = .75f;

    public override void OnEnable() => Find();
    public override void OnFrame() => Find();

    /// <summary>The area in which notices are placed. The node between scales with the pop-up animation.</summary>
    private Rect Area => node.Parent!.Parent!.Part<Rect>();

    private void Find()
    {
        Rect area = Area, own = Get<Rect>();
        if (area.Extent.x <= own.Size.x || !IsCovering(own.Position)) return;
        (Vec2, Vec2)[] texts = [.. (GameScreen.OnTop?.node.InChildren<Text>() ?? [])
            .Where(static text => text.node.ActiveInTree && text.Value != "").Select(static text => Corners(text.Get<Rect>()))];
        if (!Move(area, own, texts)) Move(area, own, []);
    }

    private bool Move(Rect area, Rect own, (Vec2, Vec2)[] texts)
    {
        float widest = (area.Extent.x - own.Size.x) / 2 - Edge;
        for (float y = own.Size.y / 2 + Edge; y < area.Extent.y * Highest; y += Up)
            for (float x = 0; x <= widest; x += Aside)
                foreach (float side in (ReadOnlySpan<float>)[x, -x])
                {
                    if (IsCovering(new(side, y), texts)) continue;
                    own.Position = new(side, y);
                    return true;
                }
        return false;
    }

    /// <param name="place">Its middle, from the middle of the lower edge.</param>
    private bool IsCovering(Vec2 place, params ReadOnlySpan<(Vec2 Lower, Vec2 Upper)> texts)
    {
        Rect area = Area;
        Vec2 half = Get<Rect>().Size * .5f, size = area.Extent, lower = place - half, upper = place + half;
        Vec2 from = area.Point(.5f + lower.x / size.x, lower.y / size.y), to = area.Point(.5f + upper.x / size.x, upper.y / size.y);
        foreach ((Vec2 Lower, Vec2 Upper) text in texts)
            if (Meets(text, from, to)) return true;
        foreach (Selectable control in Selection.All)
            if (control.IsInteractable && Modal.Admits(control.node) && !IsMine(control.node) && Meets(Corners(control.Get<Rect>()), from, to)
                && (control.node.InParents<ClipArea>() is not { } clip || Meets(Corners(clip.Get<Rect>()), from, to))) return true;
        return false;
    }

    private bool IsMine(Node control)
    {
        for (Node? n = control; n != null; n = n.Parent)
            if (n == node) return true;
        return false;
    }

    private static (Vec2 Lower, Vec2 Upper) Corners(Rect control) => (control.Point(0, 0), control.Point(1, 1));

    private static bool Meets((Vec2 Lower, Vec2 Upper) control, Vec2 from, Vec2 to) =>
        control.Lower.x < to.x && control.Lower.y < to.y && control.Upper.x > from.x && control.Upper.y > from.y;
}
