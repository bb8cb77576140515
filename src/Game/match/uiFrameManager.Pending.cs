namespace Strovia.Game.match;

public partial class uiFrameManager
{
    public static bool isReplay() => Global.gameFrame < endReplayFrame;
    public static void saveGameState(int frame) { }
    public static void backTo(int frame) { }
    public static void fwdTo(int frame) { }
}
