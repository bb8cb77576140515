namespace Strovia.Game.ui;

/// <summary>Size and pulse of the focus ring around the controls below its node. Without one, these defaults hold.</summary>
public class HLCopySelectedButtonSize : Component
{
    /// <summary>Size of the ring as a multiple of the control's, and the share by which it swells at most.</summary>
    public float _scale = 1, pulseMagnitude = .016f;
    /// <summary>How often it swells in a second.</summary>
    public float pulseSpeed = 1;

    /// <summary>Room on each side between a control of that size and its ring.</summary>
    public virtual Vec2 GetMargin(float width, float height) => default;
}
