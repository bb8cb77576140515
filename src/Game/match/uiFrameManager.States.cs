namespace Strovia.Game.match;

public partial class uiFrameManager
{
    public static int GetTeamsAlive() => throw new NotImplementedException();
    public static int getWinTeamID() => throw new NotImplementedException();
    public static int getTimeLeft() => throw new NotImplementedException();
    public static void spawnKO(bool isSuper) => throw new NotImplementedException();
    public static void doLose() => throw new NotImplementedException();
}
