namespace Strovia.Game.ui;

/// <summary>Colour and shape of each team in a fight. Colour-blind players can tell these colours apart, and the shapes differ too.</summary>
public static class TeamSigns
{
    private static readonly Rgba[] colours = [UIColors.Cyan, UIColors.Accent, UIColors.Yellow, Rgba.Hex("#D81E5B")];
    private static readonly string[] shapes = ["disc", "diamond", "triangle", "square", "star"];

    public static Rgba ColourOf(int team) => PickSign(colours, team);
    public static string ShapeOf(int team) => PickSign(shapes, team);

    /// <summary>
    /// The first team shares its signs with no other; it is the player's, except in versus matches. In a free-for-all there are more teams than
    /// colours or shapes, but no two have both in common.
    /// </summary>
    private static T PickSign<T>(T[] signs, int team) => team <= 1 ? signs[0] : signs[1 + (team - 2) % (signs.Length - 1)];
}
