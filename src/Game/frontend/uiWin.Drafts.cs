using System.Text.Json.Nodes;

namespace Strovia.Game.frontend;

/// <summary>Where the road goes after a win: to the ending, to a new fighter or back to the map.</summary>
public sealed partial class uiWin
{
    /// <summary>The first clear of these stages brings a fighter, except for those who play on the highest difficulty.</summary>
    private bool IsDraftStage =>
        Global.diffID < GamerDifficulty && IsFirstClear && (prevStageID % Story.StagesPerDraft == 0 || prevStageID == FirstDraftStage);

    /// <summary>The first two fighters are drawn here, so that they come without a server too. All others wait there.</summary>
    private bool IsDrawnHere => IsDraftStage && prevStageID is FirstDraftStage or Story.StagesPerDraft && !HasPick;

    private static bool HasPick => FileBasedPrefs.GetString(HLAuth.uid(), PoolOfStage(), "") != "";

    /// <summary>Who was drawn here with the victory. He is in the team's record before the player has seen him, so that nothing can lose him.</summary>
    private string drawnHere = "";

    private bool IsDraftDue => Global.stageID < Story.LastStage && (drawnHere != "" || Global.winDraft > 0);

    /// <summary>It depends on the stage that comes next.</summary>
    private static string PoolOfStage() => "winDraft" + Array.FindLastIndex(Prices.WinDraftStages, first => Global.stageID >= first);

    public void btnStart()
    {
        Common.PlaySound("sfxClick1");
        Global.TakeTeamsBack();
        if (IsEnd) uiFade.fadeAndLoad("uiEnd" + Global.diffID, node);
        else if (IsDraftDue) TakeDraft();
        else GoToMap();
    }

    private bool IsEnd => Global.isStory && prevStageID >= Global.GetMaxStage();

    private void GoToMap() => uiFade.fadeAndLoad("uiWorldMap", node);

    private void TakeDraft()
    {
        uiCharDraft.backTo = "uiWorldMap";
        uiCharDraft.poolID = PoolOfStage();
        Services.Log.Line($"uiCharDraft.poolID{uiCharDraft.poolID} {Global.stageID}");
        string pool = uiCharDraft.poolID;
        if (drawnHere != "")
        {
            uiCharDraft.SetDraftList(pool);
            uiCharDraft.draftCharID = drawnHere;
            Reveal();
        }
        else HLServer.HLStartCoroutine(HLServer.getDraftCallback(pool, "uiWorldMap", node, reply => OnDraft(pool, reply)));
    }

    private void DrawHere()
    {
        string pool = PoolOfStage();
        Global.LogAnalytics("getDraft local ok " + pool);
        drawnHere = uiCharDraft.GetLocalDraft(pool);
        for (int draws = 1; draws < LocalDraws && Global.charList.Contains(drawnHere); draws++) drawnHere = uiCharDraft.GetLocalDraft(pool);
        FileBasedPrefs.SetString(HLAuth.uid(), pool, drawnHere);
    }

    private void OnDraft(string pool, JsonNode reply)
    {
        if (!string.Equals(reply["state"]?.ToString(), "OK", StringComparison.OrdinalIgnoreCase)
            || reply["draftCharID"]?.ToString() is not { Length: > 0 } drafted)
        {
            GoToMap();
            return;
        }
        Global.LogAnalytics("getDraft server ok " + pool);
        uiCharDraft.SetDraftList(pool);
        uiCharDraft.draftCharID = drafted;
        Reveal();
    }

    private void Reveal()
    {
        Award.EarnDraft();
        uiCharDraft.drafted = true;
        Instantiate("uiCharDraft");
        Destroy(node);
    }
}
