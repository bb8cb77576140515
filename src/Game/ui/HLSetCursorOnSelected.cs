namespace Strovia.Game.ui;

/// <summary>A pulsing ring that fits itself around whichever of its buttons is selected by gamepad.</summary>
public sealed class HLSetCursorOnSelected : Component
{
    private static readonly Vec2 middle = new(.5f, .5f);

    public Node[] buttons = [];
    public float ringScale = 1, pulseSpeed = 2, pulseMagnitude = 0.06f, pulseTimer;
    public bool allowShow;
    public Vec3 orgScale;
    public Rect rootImageRTCached;

    public override void OnCreate()
    {
        orgScale = node.LocalScale;
        rootImageRTCached = node.Find("Image")?.Get<Rect>();
    }

    public override void OnStart() => node.LocalScale = default;

    public override void OnLate() => node.LocalScale = allowShow && Get<HLHidden>() is not { shouldHide: true } ? orgScale : default;

    public override void OnFrame()
    {
        allowShow = false;
        Node selected = Selection.Current;
        if (selected == null || Array.IndexOf(buttons, selected) < 0 || Get<HLHidden>() is { shouldHide: true }) return;
        if (selected.Get<Rect>() is not { } target) return;
        if (Get<Rect>() is { } own)
        {
            Center(own, own.Size);
            node.Position = target.Middle;
            node.Euler = default;
        }
        Fit(target);
        allowShow = HolCtrlUI.IsGamepadsPressed();
    }

    private void Fit(Rect target)
    {
        if (GetRingParent() is not { } ring) return;
        Vec2 size = SizeOf(Largest(target)), margin = Margin(size);
        pulseTimer += FrameSeconds * pulseSpeed;
        float pulse = 1 + pulseMagnitude * (0.5f * FixedMath.Sin(pulseTimer) + 0.5f);
        Vec3 scale = ring.node.Scale;
        Center(ring, new Vec2((size.x + margin.x) / NotZero(scale.x), (size.y + margin.y) / NotZero(scale.y)) * (ringScale * pulse));
        if (ring.node.Find("Image")?.Get<Rect>() is { } fill)
        {
            Center(fill, default);
            (fill.AnchorMin, fill.AnchorMax) = (default, new(1, 1));
        }
        Rect image = Exists(rootImageRTCached) ? rootImageRTCached : node.Find("Image")?.Get<Rect>();
        if (image == null) return;
        bool isHexInShop = node.Name.Contains("cursorHex", StringComparison.Ordinal) && IsInShop;
        float width = isHexInShop ? SizeOf(target).x / NotZero((image.node.Parent ?? image.node).Scale.x) * pulse : ring.Size.x;
        Center(image, new(width, ring.Size.y));
    }

    /// <summary>The part that is stretched around the button.</summary>
    public Rect GetRingParent()
    {
        foreach (string name in (ReadOnlySpan<string>)["cursorChar", "Image", "cursorMode", "cursorDiff"])
            if (node.Find(name) is { } found) return found.Get<Rect>();
        return null;
    }

    private bool IsInShop => node.Root.Name.Contains("uiPopupShop", StringComparison.Ordinal);

    private Vec2 Margin(Vec2 size)
    {
        if (!IsInShop) return default;
        float shape = size.y > 0 ? size.x / size.y : 0;
        return shape > 2 ? new(48, 0) : shape < 1.3f ? new(20, 20) : new(28, 0);
    }

    /// <summary>The largest picture of a button tells its size better than the area that can be pressed.</summary>
    private static Rect Largest(Rect button)
    {
        Rect best = null;
        float area = -1;
        foreach (Image image in button.node.InChildren<Image>())
        {
            if (image.Get<Rect>() is not { } rect || Math.Abs(rect.Extent.x * rect.Extent.y) <= area) continue;
            area = Math.Abs(rect.Extent.x * rect.Extent.y);
            best = rect;
        }
        return best ?? button;
    }

    private static Vec2 SizeOf(Rect rect) =>
        new(Vec3.Distance(rect.Point(0, 1), rect.Point(1, 1)), Vec3.Distance(rect.Point(0, 0), rect.Point(0, 1)));

    private static void Center(Rect rect, Vec2 size)
    {
        rect.AnchorMin = rect.AnchorMax = rect.Pivot = middle;
        rect.Position = default;
        rect.Size = size;
        rect.node.LocalScale = Vec3.One;
        if (rect.Get<Animator>() is { } animator) animator.Enabled = false;
    }

    private static float NotZero(float scale) => scale == 0 ? 1 : scale;
}
