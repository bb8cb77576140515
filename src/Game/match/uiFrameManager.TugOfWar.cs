namespace Strovia.Game.match;

public partial class uiFrameManager
{
    public static void updateSeesawBar() => throw new NotImplementedException();
    public static void UpdateTimeScale() => throw new NotImplementedException();
}
