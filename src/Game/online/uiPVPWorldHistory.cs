using System.Text.Json.Nodes;

namespace Strovia.Game.online;

/// <summary>The latest matches of all players, ten on a page.</summary>
public sealed class uiPVPWorldHistory : RecordScreen
{
    public int currentPage = 1, totalPages = 1;

    protected override string Owner => "worldHistory";

    public static Node Build()
    {
        var history = new uiPVPWorldHistory();
        var (screen, left, right) = Frame(history, "btnWorld");
        for (int i = 0; i < SlotsOnPanel; i++)
        {
            SlotSign(MatchSlot(left, i, LeftX, hasFirstLink: true), i, LeftX, "vs", "fist", Tones.Yellow);
            SlotSign(MatchSlot(right, i, RightX, hasFirstLink: true), i, RightX, "vs", "fist", Tones.Yellow);
        }
        Pages(right, RightX, history.btnPrev, history.btnNext);
        EmptySign(screen, LeftX);
        return screen.Root;
    }

    public override void OnStart()
    {
        base.OnStart();
        PopulateSlots([]);
        FetchHistory(currentPage);
    }

    public void btnPrev()
    {
        if (Turn(ref currentPage, -1, totalPages)) FetchHistory(currentPage);
    }

    public void btnNext()
    {
        if (Turn(ref currentPage, 1, totalPages)) FetchHistory(currentPage);
    }

    private void FetchHistory(int page) =>
        Fetch(HLServer.Get("match_history?scope=world").With("page", page), "[WorldHistory] Raw response: ", "[WorldHistory] Failed to load: ", reply =>
        {
            if (!reply.IsOk)
            {
                OnNoAnswer();
                return;
            }
            JsonObject[] matches = Entries(reply, "matches");
            totalPages = NumberOf(reply.Content, "total_pages", 1);
            LogMatches("WorldHistory", matches, page, totalPages);
            PopulateSlots(matches);
            ShowEmpty(matches.Length == 0);
            ShowPages(panelRight, currentPage > 1, currentPage < totalPages);
            EndLoading();
        });

    private void PopulateSlots(JsonObject[] matches)
    {
        for (int i = 0; i < 2 * SlotsOnPanel; i++)
            PopulateSlot((i < SlotsOnPanel ? panelLeft : panelRight).Part(GetSlotName(i % SlotsOnPanel)), matches.ElementAtOrDefault(i));
    }

    private void PopulateSlot(Node slot, JsonObject? match)
    {
        slot.Show(match != null);
        if (match == null) return;
        FillSide(slot, match, "winner", 1, NamedOrNumbered(match, "winner"), isWhole: false);
        FillSide(slot, match, "loser", 2, NamedOrNumbered(match, "loser"), isWhole: false);
    }

    private static string NamedOrNumbered(JsonObject match, string side) => NameOf(match, side).Trim() is { Length: > 0 } name ? name : Numbered(match, side);
}
