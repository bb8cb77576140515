namespace Strovia.Game.match;

public partial class uiFrameManager
{
    public static void doFrame() => throw new NotImplementedException();

    public static void setState(int s)
    {
        state = s;
        stateFrame = 0;
    }

    public static bool isGameOver() => state is ST_KO or ST_TIMEOVER;
}
