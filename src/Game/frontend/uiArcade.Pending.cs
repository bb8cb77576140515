namespace Strovia.Game.frontend;

public partial class uiArcade : Component
{
    public static int prizeCoin, prizeCoinTotal, maxStatsTotal;
    public static float statsTotal;
    /// <summary>Items of the arcade run; null is a free place.</summary>
    public static Item[] itemList = new Item[3];

    public static string GetArcadeEnding(string charID) => "uiArcade";
}
