namespace Strovia.Game.online;

public partial class MultiScore
{
    public static int coinEarned;
    public static float timeUsedAll;
    public static int myDeath;
    public static float myDmg;

    public static void resetScore()
    {
        timeUsedAll = myDmg = 0;
        myDeath = 0;
    }

    public static CharInfo getMyPlrInfo() => null;
    public static void clearPlrInfo() { }
    public static void sendPlrScore() { }
    /// <summary>Keeps what a player tells about his fight: "name_damage_deaths_seconds".</summary>
    public static void addPlrScore(string s) { }
}
