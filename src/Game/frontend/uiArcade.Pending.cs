namespace Strovia.Game.frontend;

public partial class uiArcade : Component
{
    /// <summary>Chosen fighter of the run; empty for none.</summary>
    public static string mySkinID = "";
    public static int diffID;
    public static bool isLocked;
    public static int[] stats = new int[4];
    /// <summary>Opponents of the steps 1 to 10.</summary>
    public static string[] enemyList = new string[11];
    public static string[] enemyChoice = new string[2];
    public static List<int> mapList = [];
    public static int prizeCoin, prizeCoinTotal, maxStatsTotal;
    public static float statsTotal;
    /// <summary>Items of the arcade run; null is a free place.</summary>
    public static Item[] itemList = new Item[3];

    /// <summary>What a stat counts in this run: the spent points and those of the items.</summary>
    public static float GetStat(int stat)
    {
        float sum = stats[stat];
        foreach (Item item in itemList)
            if (item != null) sum += item.updatedStats[stat];
        return Math.Max(0, sum);
    }

    public static string GetArcadeEnding(string charID) => "uiArcade";
}
