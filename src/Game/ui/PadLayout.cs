namespace Strovia.Game.ui;

/// <summary>Which button of a gamepad does in the player's layout what a letter of the keyboard and the touch pad stands for.</summary>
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
        : letter switch { "S" => "R", "L" when Global.gamepadLayout == 3 => "R2", _ => letter };
}
