namespace Strovia.Game.frontend;

public partial class uiArcade : Component
{
    public static int prizeCoin, prizeCoinTotal, maxStatsTotal;
    public static float statsTotal;

    public static string GetArcadeEnding(string charID) => "uiArcade";
}
