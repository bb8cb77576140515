namespace Strovia.Game.fight;

/// <summary>The key or button that swaps fighters, shown only to those who play with keys or a gamepad.</summary>
public sealed class txtKeyQ : Component
{
    private enum Device { None, Keyboard, Gamepad }

    /// <summary>The device that was used last, for all labels.</summary>
    private static Device current;

    private Text text;

    public override void OnStart() => text = Get<Text>();

    public override void OnFrame()
    {
        bool hasPad = Services.Input.Joysticks > 0;
        if (HolCtrl.isAnyKeyboardPressed() || (current == Device.None && HolCtrlUI.IsKeyboardPressed(0))) current = Device.Keyboard;
        if (hasPad && (HolCtrlUI.GetButtonDown("A") || HolCtrlUI.GetButtonDown("B") || HolCtrlUI.GetButtonDown("X") || HolCtrlUI.GetButtonDown("Y")
            || HolCtrlUI.GetButtonDown("L") || HolCtrlUI.GetButtonDown("R") || Services.Input.Stick(0) != default)) current = Device.Gamepad;
        if (!hasPad && current == Device.Gamepad) current = Device.None;
        text.Value = current == Device.Keyboard ? KeyMap.KeyOf("L") : hasPad || current != Device.None ? "L" : "";
    }
}
