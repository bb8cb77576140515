namespace Strovia.Game.match;

public partial class uiFrameManager
{
    public static void ResetMatch() => ResetMatch(false);
    public static void ResetMatch(bool isDestroy) => throw new NotImplementedException();
    public static void ResetRound() => throw new NotImplementedException();
    public static void clearRound() => throw new NotImplementedException();
    public static void onPlayerDie(GameObj p, bool isSuper) => throw new NotImplementedException();
    public static GameObj getGameObj(string objID) => throw new NotImplementedException();
    public static void checkShadowClone() => throw new NotImplementedException();
}
