namespace Strovia.Game.core;

public partial class Global
{
    public static int coins => Math.Max(0, serverCoins + coinsAdded - coinsUsed);
    public static void earnCoin(float val) => throw new NotImplementedException();
    public static void addCoin(int val) => throw new NotImplementedException();
    public static void deductCoin(int val) => throw new NotImplementedException();
    public static float getFinalEarn() => throw new NotImplementedException();
    public static int GetMaxTokens() => 20;
    public static void deductToken(int val) => throw new NotImplementedException();
    public static bool hasFirstDraft => throw new NotImplementedException();
    public static void GetStarList(int starCount, List<string> list) => throw new NotImplementedException();
    public static int getCharCost(string fighterID) => throw new NotImplementedException();
    public static int GetSkinCost(string id) => throw new NotImplementedException();
    public static int GetMaxSkin(string id) => throw new NotImplementedException();
    public static string filterMirrorEnemy(string fighterID) => throw new NotImplementedException();
    public static Item addItem(string itemID) => throw new NotImplementedException();
    public static Item GetMyItem(string fullName) => throw new NotImplementedException();
    public static Sprite GetPortrait(string skinID) => throw new NotImplementedException();
    public static string getBadgeAuto() => throw new NotImplementedException();
    public static int GetMaxStage() => isCoop ? 25 : 65;
}
