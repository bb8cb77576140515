namespace Strovia.Game.fight;

/// <summary>Sums over teams, and ways to knock out a whole team.</summary>
public partial class GameObj
{
    public static float GetBossHP() => GetBossHP(null);
    public static float GetBossHP(GameObj? excludeObj)
    {
        float sum = 0;
        foreach (GameObj f in fighterList)
            if (f.isBoss && f.hp > 0 && f != excludeObj) sum += f.hp;
        return sum;
    }

    public static float GetBossMaxHP()
    {
        float sum = 0;
        foreach (GameObj f in fighterList)
            if (f.isBoss && f.maxHP > 0) sum += f.maxHP;
        return Math.Max(sum, GetBossHP());
    }

    public static float GetTeamHP(int t)
    {
        float sum = 0;
        foreach (GameObj f in fighterList)
            if (f.teamID == t && f.hp > 0) sum += f.hp;
        return sum;
    }

    public static int GetMyTeamSize() => Global.teamListGame[1]?.Count ?? 0;

    /// <summary>Living computer fighters of a team. The first count leaves out summoned ones.</summary>
    public static int GetAllySwapCount(int t) => CountAllies(t, withSpawns: false);
    public static int GetAllyCount(int t) => CountAllies(t, withSpawns: true);

    private static int CountAllies(int t, bool withSpawns)
    {
        int count = 0;
        foreach (GameObj f in fighterList)
            if (f.teamID == t && f.isAI && f.hp > 0 && (withSpawns || !f.isSpawn())) count++;
        return count;
    }

    /// <summary>How many humans play together beyond the first.</summary>
    public static float ExtraPlayerCount()
    {
        int count = 0;
        foreach (GameObj f in fighterList)
            if (f.teamID == 1 && !f.isSpawn()) count++;
        return Math.Max(count - 1, 0);
    }

    public static void doNukeOthers(int teamID) => KnockOutAll(teamID, false);
    public static void doNuke(int teamID) => KnockOutAll(teamID, true);

    // The list shrinks during the loop, by one entry or several. Going backwards skips nobody, and a second knock-out changes nothing.

    private static void KnockOutAll(int teamID, bool isTeam)
    {
        for (int i = fighterList.Count - 1; i >= 0; i--)
        {
            if (i >= fighterList.Count) continue;
            GameObj f = fighterList[i];
            if (f.teamID == teamID != isTeam) continue;
            if (f.hp > 0 && !f.isDieState())
            {
                CreditKnockOut(f.objectID, f.hp);
                f.hp = 0;
                f.setState(ST_DIEFLY);
            }
            f.hp = 0;
        }
    }

    /// <summary>Removes the fighters that a team has summoned.</summary>
    public static void doNukeSpawns(int teamID)
    {
        for (int i = fighterList.Count - 1; i >= 0; i--)
        {
            if (i >= fighterList.Count) continue;
            GameObj f = fighterList[i];
            if (f.teamID != teamID || !f.isSpawn()) continue;
            bool vanishes = f.hp > 0 && !f.isDieState();
            f.hp = 0;
            if (vanishes) f.DestroyNow();
        }
    }
}
