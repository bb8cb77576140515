namespace Strovia.Game.match;

public partial class UIGame
{
    /// <summary>He is in a fight between players whose result the server waits for: whoever leaves it has lost.</summary>
    internal static bool IsRated => Global.isPVP && IsAwaited && uiFrameManager.isPlayerActive(Global.GetPhotonPlrID());
    private static bool IsAwaited => matchID != "" && matchID != Global.Room.reportedMatch;

    /// <summary>Leaves the match for the screen that it came from. A match that is left counts as lost.</summary>
    public void btnBack()
    {
        if (Global.form == FightForm.Story) uiLose.loseCountLocal++;        // whoever has practised is still offered help
        if (Global.isTraining)
        {
            Global.form = FightForm.Story;
            Global.currentStageInfo = new StageInfo(Global.stageID);
            Outside.Match.LoadScreen("uiTeamStart");
        }
        else if (Global.isMulti)
        {
            if (IsAwaited) uiFrameManager.AdmitDefeat();
            if (IsAwaited) HLServer.HLStartCoroutine(HLServer.RefreshRating());        // else the report asks for it
            uiLobbyFusion.Disconnect();
            foreach (GameObj obj in GameObj.objectMap.Values.ToArray())
            {
                if (!Exists(obj)) continue;
                Destroy(obj.objVisual);
                Destroy(obj.node);
            }
            Outside.Match.LoadScreen(Global.isCoop ? "uiLobbyFusion" : "uiLobbyPVPFusion");
        }
        else Outside.Match.LoadScreen(Global.isArcade ? "uiTitle" : "uiWorldMap");
    }
}
