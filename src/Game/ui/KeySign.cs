namespace Strovia.Game.ui;

/// <summary>
/// Shows a button of the gamepad as the player chose, by letter or by its place among the four, or the key that does the same while no
/// gamepad is in use.
/// </summary>
public sealed class KeySign : Component
{
    /// <summary>Before the name of a button that is shown by its place.</summary>
    public const string Place = "place";

    public string Button = "A";

    public override void OnFrame() => Get<Skin>().Name = HolCtrlUI.IsGamepadsPressed() ? SignOf(Button) : KeyMap.KeyOf(Button);

    private static string SignOf(string button) => button switch
    {
        "A" => Global.isGamepadNeutral ? "placeA" : IsSwapped ? "B" : "A",
        "B" => Global.isGamepadNeutral ? "placeB" : IsSwapped ? "A" : "B",
        "X" => Global.isGamepadNeutral ? "placeX" : IsSwapped ? "Y" : "X",
        "Y" => Global.isGamepadNeutral ? "placeY" : IsSwapped ? "X" : "Y",
        _ => button,
    };

    private static bool IsSwapped => Global.gamepadABXYBAYX == 2;
}
