namespace Strovia.Game.ui;

/// <summary>
/// Shows a button of the gamepad as the player chose, by letter or by its place among the four, or the key that does the same while no
/// gamepad is in use.
/// </summary>
public sealed class KeySign : Component
{
    /// <summary>Before the name of a button that is shown by its place.</summary>
    public const string Place = "place";

    private static readonly Dictionary<string, (string Key, string Swapped, string ByPlace)> signs = new()
    {
        ["A"] = ("N", "B", Place + "A"),
        ["B"] = ("M", "A", Place + "B"),
        ["X"] = ("H", "Y", Place + "X"),
        ["Y"] = ("J", "X", Place + "Y"),
        ["L"] = ("Q", "L", "L"),
        ["R"] = ("E", "R", "R"),
    };

    public string Button = "A";

    public override void OnFrame()
    {
        if (!signs.TryGetValue(Button, out var sign)) return;
        Get<Skin>().Name = !HolCtrlUI.IsGamepadsPressed() ? sign.Key
            : Global.isGamepadNeutral ? sign.ByPlace
            : Global.gamepadABXYBAYX == 2 ? sign.Swapped : Button;
    }
}
