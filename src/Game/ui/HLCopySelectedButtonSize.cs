namespace Strovia.Game.ui;

/// <summary>How the focus ring lies around the controls below its node; where there is none, as a new one says.</summary>
public class HLCopySelectedButtonSize : Component
{
    /// <summary>Size of the ring as a multiple of the control's, and the share by which it swells at most.</summary>
    public float _scale = 1, pulseMagnitude = .016f;
    /// <summary>How often it swells in a second.</summary>
    public float pulseSpeed = 1;

    /// <summary>Room on each side between a control of that size and its ring.</summary>
    public virtual Vec2 Margin(float width, float height) => default;
}
