namespace Strovia.Game.match;

public partial class UIGame
{
    /// <summary>The player fights in a match whose result the server waits for: leaving it is a defeat.</summary>
    internal static bool IsRatedMatch => Global.isPVP && IsResultUnreported && uiFrameManager.isPlayerActive(Global.GetPhotonPlrID());
    private static bool IsResultUnreported => matchID != "" && matchID != Global.Room.reportedMatch;

    /// <summary>Leaves the match for the screen that it came from. A match that is left counts as lost.</summary>
    public void btnBack()
    {
        if (Global.mode == GameMode.Story) Global.Profile.lossStreak++;    // a defeat, except after practice
        if (Global.isTraining)
        {
            Global.mode = GameMode.Story;
            Global.currentStageInfo = new StageInfo(Global.stageID);
            FightServices.App.LeaveForScreen("uiTeamStart");
        }
        else if (Global.isMulti)
        {
            if (IsResultUnreported) uiFrameManager.ReportDefeat();
            if (IsResultUnreported) HLServer.HLStartCoroutine(HLServer.RefreshRating());     // otherwise the report of the result refreshes it
            uiLobbyFusion.Disconnect();
            foreach (GameObj obj in GameObj.objectMap.Values.ToArray())
            {
                if (!Exists(obj)) continue;
                Destroy(obj.objVisual);
                Destroy(obj.node);
            }
            FightServices.App.LeaveForScreen(Global.isCoop ? "uiLobbyFusion" : "uiLobbyPVPFusion");
        }
        else FightServices.App.LeaveForScreen(Global.isArcade ? "uiTitle" : "uiWorldMap");
    }
}
