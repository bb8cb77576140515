namespace Strovia.Game.core;

public partial class Global
{
    public static void earnCharXP(GameObj obj, float val) => throw new NotImplementedException();
    public static void earnCharXP(CharInfo info, float val) => earnCharXP(info, val, null);
    public static void earnCharXP(CharInfo info, float val, GameObj obj) => throw new NotImplementedException();
    /// <summary>Adds account XP; 1 when that raised the star budget, else 0.</summary>
    public static int addAcctXP(float val) => throw new NotImplementedException();
    public static float getMaxAcctXP(int lv) => throw new NotImplementedException();
    public static void addCharXP(CharInfo info, float val) => throw new NotImplementedException();
    public static int getMaxCharLV(CharInfo info) => throw new NotImplementedException();
    public static float getMaxCharXP(CharInfo info) => throw new NotImplementedException();
    public static int getLvCost(CharInfo info, int end) => throw new NotImplementedException();
    public static int GetStarMax() => throw new NotImplementedException();
    public static int GetStarNext() => throw new NotImplementedException();
    public static int GetStarCount() => throw new NotImplementedException();
    /// <summary>The player's record of a fighter, by any form of its id; null only for null.</summary>
    public static CharInfo getCharInfo(string charID) => throw new NotImplementedException();
}
