namespace Strovia.Game.ui;

/// <summary>
/// Shows a button of the gamepad as the player chose, by letter or by its place among the four, or the key that does the same while no
/// gamepad is in use. Moves have the letters of the touch pad where one lies over the fight.
/// </summary>
public sealed class HLShowButton : Component
{
    /// <summary>Before the letter of a gamepad's button, and before one that is shown by its place among the four.</summary>
    public const string Letter = "pad", Place = "place";

    public string Button = "A";
    /// <summary>It stands for what a fighter does, which lies on other buttons of the gamepad in each layout.</summary>
    public bool isSkills;

    /// <summary>Always that of the gamepad, whatever is in use.</summary>
    public bool IsPad;

    public override void OnFrame() => Get<Skin>().Name = IsPad ? SignOf(isSkills ? PadLayout.ButtonOf(Button) : Button) : Of(Button, isSkills);

    /// <summary>The sign for whatever device is in use.</summary>
    private static string Of(string button, bool isMove) =>
        HolCtrlUI.IsGamepadLatest ? SignOf(isMove ? PadLayout.ButtonOf(button) : button)
        : isMove && HolCtrlUI.WantsTouchPad && !HolCtrlUI.IsKeyboardPressed(0) ? button.Length > 1 ? Letter + button : button
        : KeyMap.SignOf(button);

    /// <summary>What presses the chosen control. A beginner sees it at its corner; to others, and where the key would write a letter, it is empty.</summary>
    public static string OfPressing =>
        NoobHint.IsNeeded && !Canvas.IsInputTaken && !HolCtrlUI.IsFightOnTop && (HolCtrlUI.IsGamepadLatest || Typing.Field == null)
            ? Of("A", isMove: false) : "";

    private static string SignOf(string button) =>
        Global.isGamepadNeutral && button is "A" or "B" or "X" or "Y" ? Place + button
            : Letter + (Global.gamepadABXYBAYX == 2 ? Swapped(button) : button);

    private static string Swapped(string button) => button switch { "A" => "B", "B" => "A", "X" => "Y", "Y" => "X", _ => button };
}
