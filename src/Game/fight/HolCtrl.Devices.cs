namespace Strovia.Game.fight;

/// <summary>Keyboard and gamepads: what changed since the last picture becomes events for a coming game frame.</summary>
public partial class HolCtrl
{
    private static readonly string[] fighterKeys =
        ["A", "D", "W", "S", "Q", "E", "N", "M", "H", "J", "K", "Up", "Down", "Left", "Right"];

    /// <summary>The action of a face button by device and layout.</summary>
    private static readonly Dictionary<FighterInput, (string Stick, string Pad1, string Pad2, string Keyboard)> faceButtons = new()
    {
        [FighterInput.btnA] = ("X", "X", "A", "A"),
        [FighterInput.btnB] = ("Y", "A", "B", "B"),
        [FighterInput.btnX] = ("A", "Y", "X", "X"),
        [FighterInput.btnY] = ("B", "B", "Y", "Y"),
    };

    /// <summary>The button of a gamepad that does in the player's layout what a letter stands for; directions and supers keep theirs.</summary>
    public static string PadButton(string letter)
    {
        if (!Enum.TryParse("btn" + letter, out FighterInput input) || !faceButtons.TryGetValue(input, out var by)) return letter == "S" ? "R" : letter;
        return Global.gamepadLayout switch { 1 => by.Pad1, 2 => by.Pad2, _ => by.Stick };
    }

    /// <summary>One bit an input that was held at the last look. It belongs to the device, not to the fight.</summary>
    private int pressed;

    public static bool isAnyKeyboardPressed()
    {
        foreach (string key in fighterKeys)
            if (Services.Input.KeyHeld(key)) return true;
        return false;
    }

    public override void OnInput()
    {
        if (TimeScale == 0 || uiFrameManager.isReplay() || uiFrameManager.isRollback || ctrlType < 1) return;
        int player = ctrlType == CTRL_CKEYS2 ? 1 : 0;
        if (!Services.Input.Ready || (Services.Input.Joysticks == 0 && !Services.Input.HasKeyboard(player))) return;
        for (FighterInput input = 0; input <= FighterInput.btnS; input++)
        {
            int bit = 1 << (int)input;
            bool held = IsHeld(player, input);
            if (Global.isMulti && !HolCtrlUI.IsFightOnTop)   // it goes on below the menu
            {
                if (Value(input) > 0) Hold(input, false);
                pressed = held && input >= FighterInput.btnA ? pressed | bit : pressed & ~bit;      // what closes the menu is no move
                continue;
            }
            if (held == ((pressed & bit) != 0)) continue;
            pressed ^= bit;
            if (input == FighterInput.btnB && held && JustClosedMenu()) continue;
            Hold(input, held);
        }
    }

    /// <summary>
    /// The press that closes a menu is no jump. Between players it is left out here: their machines know nothing of this menu, so
    /// the fight itself may not ask for it.
    /// </summary>
    private static bool JustClosedMenu() => Global.isMulti && Common.frameCount <= uiPause.blockJumpFrame;

    private static bool IsHeld(int player, FighterInput input)
    {
        IInput device = Services.Input;
        switch (input)
        {
            case FighterInput.kUp: return device.Held(player, "UP");
            case FighterInput.kDown: return device.Held(player, "DOWN");
            case FighterInput.kLeft: return device.Held(player, "LEFT");
            case FighterInput.kRight: return device.Held(player, "RIGHT");
            case FighterInput.btnS: return device.Held(player, "S");
        }
        (string stick, string pad1, string pad2, string keyboard) = faceButtons[input];
        if (HolCtrlUI.IsKeyboardPressed(player)) return device.Held(player, keyboard);
        if (Global.isArcadeStick(player)) return device.Held(player, stick);
        if (!HolCtrlUI.IsGamepadsPressed(player)) return false;
        return Global.gamepadLayout switch { 1 => device.Held(player, pad1), 2 => device.Held(player, pad2), _ => false };
    }
}
