namespace Strovia.Game.ui;

/// <summary>A ring for large wares with signs at their corners: it keeps clear of them, and is livelier.</summary>
public sealed class HLSetCursorOnSelected : HLCopySelectedButtonSize
{
    private const float Wide = 2, Beside = 12, Around = 9;

    public HLSetCursorOnSelected() => (pulseMagnitude, pulseSpeed) = (.03f, .8f);

    public override Vec2 Margin(float width, float height) => width > Wide * height ? new(Beside, 0) : new(Around, Around);
}
