namespace Strovia.Game.fight;

/// <summary>Sums over teams, and the ways to fell a whole team.</summary>
public partial class GameObj
{
    public static float GetBossHP() => GetBossHP(null);
    public static float GetBossHP(GameObj excludeObj)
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

    /// <summary>Living computer fighters of a team; the first count leaves out those that others have summoned.</summary>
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

    public static void doNukeOthers(int teamID) => Fell(f => f.teamID != teamID);
    public static void doNuke(int teamID) => Fell(f => f.teamID == teamID);

    private static void Fell(Func<GameObj, bool> whom)
    {
        foreach (GameObj f in fighterList.ToArray())
        {
            if (!Exists(f) || !whom(f)) continue;
            if (f.hp > 0 && !f.isDieState())
            {
                if (Exists(Player.plrList[0])) Global.earnCharXP(Player.plrList[0], f.hp);
                Global.addAcctXP(f.hp);
                f.hp = 0;
                f.setState(ST_DIEFLY);
            }
            f.hp = 0;
        }
    }

    public static void doNukeSpawns(int teamID)
    {
        foreach (GameObj f in fighterList.ToArray())
        {
            if (!Exists(f) || f.teamID != teamID || !f.isSpawn()) continue;
            bool wasAlive = f.hp > 0 && !f.isDieState();
            f.hp = 0;
            if (wasAlive) f.DestroyNow();
        }
    }
}
