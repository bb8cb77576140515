namespace Strovia.Game.online;

public partial class uiCoopSelect : Component
{
    public static int selectedStageID;
    public static StageInfo[] stageInfo = [];
}
