namespace Strovia.Game.match;

public partial class uiFrameManager
{
    public static void doJoinPVP() => throw new NotImplementedException();
    public static void startPVP() => throw new NotImplementedException();
    public static void earnCoopPVP() => throw new NotImplementedException();
    public static int getPlrNo(string objID) => throw new NotImplementedException();
    public static bool isPlayerActive(int pid) => throw new NotImplementedException();
    public static bool isHumanPlr(int teamID) => throw new NotImplementedException();
    public static int getPlrCountActive() => throw new NotImplementedException();
}
