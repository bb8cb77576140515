namespace Strovia.Game.ui;

/// <summary>The teams of a fight by colour and by shape: everybody tells these colours apart, however he sees them, and the shapes anyway.</summary>
public static class TeamSigns
{
    private static readonly Rgba[] colours = [Tones.Cyan, Tones.Go, Tones.Yellow, Rgba.Hex("#D81E5B")];
    private static readonly string[] shapes = ["disc", "diamond", "triangle", "square", "star"];

    public static Rgba ColourOf(int team) => Of(colours, team);
    public static string ShapeOf(int team) => Of(shapes, team);

    /// <summary>
    /// The first team, the player's own unless people fight people, shares its signs with nobody. Where all fight for themselves there are
    /// more teams than signs of one kind, but no two share both.
    /// </summary>
    private static T Of<T>(T[] signs, int team) => team <= 1 ? signs[0] : signs[1 + (team - 2) % (signs.Length - 1)];
}
