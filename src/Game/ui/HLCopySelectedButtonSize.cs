namespace Strovia.Game.ui;

/// <summary>A frame that takes the size of the selected control and breathes a little.</summary>
public sealed class HLCopySelectedButtonSize : Component
{
    public Rect myRectTransform;
    public Vec2 baseSize;
    public float pulseTimer, pulseSpeed = 10, pulseMagnitude = 0.005f, _scale = 1.05f;
    public Node currentSelectedObject;
    public bool hasLeftIcon;

    public override void OnFrame()
    {
        Node selected = Selection.Current;
        if (selected != currentSelectedObject) Begin(selected);
        if (selected == null || myRectTransform == null) return;
        if (selected.Name == "btnBG")
        {
            node.LocalScale = default;
            return;
        }
        if (Get<HLHidden>() is { shouldHide: false }) node.LocalScale = Vec3.One;
        if (selected.Get<Rect>() is not { } target) return;
        Vec3 scale = selected.Scale, own = node.Scale;
        if (own.x == 0 || own.y == 0) return;
        baseSize = new Vec2(target.Extent.x * scale.x / own.x, target.Extent.y * scale.y / own.y) * (hasLeftIcon ? 1.2f : _scale);
        pulseTimer += FrameSeconds * pulseSpeed;
        myRectTransform.Size = baseSize * (1 + FixedMath.Sin(pulseTimer) * pulseMagnitude);
        if (hasLeftIcon) node.LocalPosition = node.LocalPosition with { x = -0.05f * baseSize.x };
    }

    private void Begin(Node selected)
    {
        currentSelectedObject = selected;
        myRectTransform = Get<Rect>();
        if (myRectTransform == null) Services.Log.Error($"{node.Name} has no rect to size");
        else baseSize = myRectTransform.Size;
    }
}
