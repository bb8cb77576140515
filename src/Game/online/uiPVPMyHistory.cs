using System.Globalization;
using System.Text.Json.Nodes;

namespace Strovia.Game.online;

/// <summary>Profile of one player: ratings on the left, matches on the right, each seen from that player's side.</summary>
public sealed partial class uiPVPMyHistory : MatchHistory
{
    /// <summary>Whose profile is shown; 0 is the player's own.</summary>
    public static ref int viewingUID => ref Global.Profile.menus.matchHistoryUid;

    protected override string LoadingKey => "myHistory";
    protected override string LogTag => "MyHistory";
    protected override HttpCall CreateCall(int page) => AddUserQuery(HLServer.Get("match_history").Query("page", page));

    public override void OnStart()
    {
        foreach (Node child in panelLeft.Children) child.Show(child.Name == "plate");
        FetchProfile();
        base.OnStart();
    }

    private static HttpCall AddUserQuery(HttpCall call) => viewingUID > 0 ? call.Query("user_id", viewingUID) : call;

    // ---- Profile ----

    private void FetchProfile() => Fetch(AddUserQuery(HLServer.Get("my_profile")), "[MyHistory] Profile raw: ", null, reply =>
    {
        if (reply.IsOk) ShowProfile(reply.Content);
        EndLoading();
    });

    private void ShowProfile(JsonObject profile)
    {
        foreach (Node child in panelLeft.Children) child.Show(true);
        foreach ((string textName, string member) in profileTexts) panelLeft.SetText(textName, ReadText(profile, member));
        panelLeft.SetText("txtWorldPositionNumber", "#" + ReadText(profile, "world_rank"));

        string topFighterID = ReadText(profile, "top_fighter");
        panelLeft.SetText("txtTopFighterNumber", topFighterID == "" ? "" : $"{TextDB.GetDisplayName(topFighterID)} {ReadText(profile, "top_fighter_elo")}");
        panelLeft.Part("txtTopFighter").Show(topFighterID != "");
        panelLeft.Part("picTopFighter").Show(topFighterID != "");
        if (topFighterID != "") SetPortrait(panelLeft.Part<Image>("picTopFighter"), topFighterID);

        panelLeft.Part("iconPremium").Show(true);
        int.TryParse(ReadText(profile, "current_elo"), NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int elo);
        foreach (string badge in (string[])["FM", "NM"]) panelLeft.Part("icon" + badge).Show(Global.BadgeOf(elo) == "badge" + badge);
    }

    private static readonly (string Text, string Member)[] profileTexts =
        [("txtName", "name"), ("txtRating", "current_elo"), ("txtHighestNumber", "highest_elo"), ("txtWonNumber", "wins"), ("txtLostNumber", "losses")];

    // ---- Matches ----

    protected override void PopulateSlots(JsonObject[] matches)
    {
        for (int i = 0; i < SlotsOnPanel; i++) PopulateSlot(panelRight.Part(GetSlotName(i)), matches.ElementAtOrDefault(i));
    }

    private static int ProfileUid => viewingUID > 0 ? viewingUID : OwnUid;

    private void PopulateSlot(Node slot, JsonObject? match)
    {
        slot.Show(match != null);
        if (match == null) return;
        bool hasWon = ProfileUid == ReadNumber(match, "winner_id");
        (string ownRole, string opponentRole) = hasWon ? ("winner", "loser") : ("loser", "winner");
        FillPlayerSide(slot, match, ownRole, 1, GetPlayerName(match, ownRole), hidesIncompleteRating: true);
        FillPlayerSide(slot, match, opponentRole, 2, GetPlayerName(match, opponentRole), hidesIncompleteRating: true);
        slot.Part("iconWin").Show(hasWon);
        slot.Part("iconLose").Show(!hasWon);
    }
}
