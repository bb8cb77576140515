using System.Text.Json.Nodes;

namespace Strovia.Game.frontend;

/// <summary>What follows a win: the ending, a draft, or the map.</summary>
public sealed partial class uiWin
{
    private bool IsDraftDue => Global.stageID < Story.LastStage && (reward.drawnFighter != "" || Global.winDraft > 0);

    public void btnStart()
    {
        Common.PlaySound("sfxClick1");
        uiTeamStart.RestoreTeamsAfterVictory();
        if (IsStoryCompleted) uiFade.fadeAndLoad("uiEnd" + Global.diffID, node);
        else if (IsDraftDue) StartDraft();
        else GoToMap();
    }

    private bool IsStoryCompleted => Global.isStory && prevStageID >= Global.GetMaxStage();

    private void GoToMap() => uiFade.fadeAndLoad("uiWorldMap", node);

    private void StartDraft()
    {
        uiCharDraft.backTo = "uiWorldMap";
        uiCharDraft.poolID = uiCharDraft.GetWinDraftPool(Global.stageID);
        Services.Log.Info($"uiCharDraft.poolID{uiCharDraft.poolID} {Global.stageID}");
        string poolID = uiCharDraft.poolID;
        if (reward.drawnFighter != "")
        {
            uiCharDraft.SetDraftList(poolID);
            uiCharDraft.draftCharID = reward.drawnFighter;
            RevealDraftedFighter();
        }
        else HLServer.HLStartCoroutine(HLServer.getDraftCallback(poolID, "uiWorldMap", node, reply => OnDraftReply(poolID, reply)));
    }

    private void OnDraftReply(string poolID, JsonNode reply)
    {
        if (!string.Equals(reply["state"]?.ToString(), "OK", StringComparison.OrdinalIgnoreCase)
            || reply["draftCharID"]?.ToString() is not { Length: > 0 } fighterID)
        {
            GoToMap();
            return;
        }
        Global.LogAnalytics("getDraft server ok " + poolID);
        uiCharDraft.SetDraftList(poolID);
        uiCharDraft.draftCharID = fighterID;
        RevealDraftedFighter();
    }

    private void RevealDraftedFighter()
    {
        Award.EarnDraftAward();
        uiCharDraft.drafted = true;
        Instantiate("uiCharDraft");
        Destroy(node);
    }
}
