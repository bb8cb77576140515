namespace Strovia.Game.online;

public partial class uiCoopSelect : Component
{
    public static int selectedStageID;
    public static StageInfo[] stageInfo = [];
    /// <summary>Describes the stages of the tour, once.</summary>
    public static void initStageInfo() { }
}
