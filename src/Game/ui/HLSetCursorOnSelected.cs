namespace Strovia.Game.ui;

/// <summary>Focus ring for large shop items: it keeps clear of the signs at their corners, and pulses more.</summary>
public sealed class HLSetCursorOnSelected : HLCopySelectedButtonSize
{
    private const float Wide = 2, Beside = 12, Around = 9;

    public HLSetCursorOnSelected() => (pulseMagnitude, pulseSpeed) = (.03f, .8f);

    public override Vec2 Margin(float width, float height) => width > Wide * height ? new(Beside, 0) : new(Around, Around);
}
