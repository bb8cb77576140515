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
    public static string ButtonOf(string letter)
    {
        if (!faceButtons.TryGetValue(letter, out var by)) return letter == "S" ? "R" : letter;
        return Global.gamepadLayout switch { 1 => by.First, 2 => by.Second, _ => by.Stick };
    }
}
