namespace Strovia.Game.ui;

/// <summary>
/// Which button of a gamepad does in the player's layout what a letter of the keyboard and the touch pad stands for. Whoever plays may use both,
/// and neither changes what is held on the other.
/// </summary>
public static class PadLayout
{
    private static readonly Dictionary<string, (string First, string Second, string Stick)> faceButtons = new()
    {
        ["A"] = ("X", "A", "X"),
        ["B"] = ("A", "B", "Y"),
        ["X"] = ("Y", "X", "A"),
        ["Y"] = ("B", "Y", "B"),
    };

    /// <summary>Directions and supers keep theirs.</summary>
    public static string ButtonOf(string letter) => faceButtons.TryGetValue(letter, out var by)
        ? Global.gamepadLayout switch { 1 => by.First, 2 => by.Second, _ => by.Stick }
        : letter switch { "S" => "R", "L" when Global.isArcadeStick(0) => "R2", _ => letter };

    public static bool IsHeld(int player, string letter) => Services.Input.HeldOnPad(player, AllOf(letter))
        || (Services.Input.HasKeyboard(player) && Services.Input.KeyHeld(KeyMap.KeyOf(letter)));

    public static bool IsPressed(int player, string letter) => Services.Input.PressedOnPad(player, AllOf(letter))
        || (Services.Input.HasKeyboard(player) && Services.Input.KeyPressed(KeyMap.KeyOf(letter)));

    /// <summary>Supers have a second button, beside the one that signs show.</summary>
    private static string AllOf(string letter) => letter == "S" ? letter : ButtonOf(letter);
}
