namespace Strovia.Game.ui;

/// <summary>Focus ring for large shop items: it keeps clear of the signs at their corners, and pulses more.</summary>
public sealed class HLSetCursorOnSelected : HLCopySelectedButtonSize
{
    private const float WideRatio = 2, SideMargin = 12, SquareMargin = 9;

    public HLSetCursorOnSelected() => (pulseMagnitude, pulseSpeed) = (.03f, .8f);

    public override Vec2 GetMargin(float width, float height) => width > WideRatio * height ? new(SideMargin, 0) : new(SquareMargin, SquareMargin);
}
