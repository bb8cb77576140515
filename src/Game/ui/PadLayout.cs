namespace Strovia.Game.ui;

/// <summary>
/// Maps the letter of a move, as on the touch pad, to a gamepad button in the player's layout. Keyboard and gamepad may be used together, and neither
/// changes what is held on the other.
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

    /// <summary>Directions and super moves have the same button in every layout.</summary>
    public static string ButtonOf(string letter) => faceButtons.TryGetValue(letter, out var by)
        ? Global.gamepadLayout switch { 1 => by.First, 2 => by.Second, _ => by.Stick }
        : letter switch { "S" => "R", "L" when Global.isArcadeStick(0) => "R2", _ => letter };

    public static bool IsHeld(int player, string letter) => Services.Input.HeldOnPad(player, AllOf(letter))
        || (Services.Input.HasKeyboard(player) && Services.Input.KeyHeld(KeyMap.KeyOf(letter)));

    public static bool IsPressed(int player, string letter) => Services.Input.PressedOnPad(player, AllOf(letter))
        || (Services.Input.HasKeyboard(player) && Services.Input.KeyPressed(KeyMap.KeyOf(letter)));

    /// <summary>Super moves have a second button, beside the one that signs show.</summary>
    private static string AllOf(string letter) => letter == "S" ? letter : ButtonOf(letter);
}
