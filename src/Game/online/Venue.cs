namespace Strovia.Game.online;

/// <summary>
/// Where the player meets others, and who he is there. What he owns is kept at home, so a call goes there unless it is one of these: no caller has to
/// think of it.
/// </summary>
public static class Venue
{
    private static readonly string[] calls =
    [
        "start_match", "player_left", "submit_char_elo", "submit_match_result",
        "my_profile", "match_history", "pvp_leaderboard", "char_leaderboard",
    ];

    /// <summary>The number of his account, as other players know it.</summary>
    public static string Uid => Global.Visited?.uid ?? HLAuth.Number(HLAuth.uid());
    public static string Name => Global.Visited is { name: not "" and var there } ? there
        : HLAuth.getPlayerName(HLAuth.uid()) is { Length: > 0 } name ? name : Global.playerName ?? Kit.Say("Guest");
    public static string Token => Global.Visited?.token ?? HLAuth.token();
    public static ChannelSocket? Socket => Global.Visited != null ? Global.Visited.socket : HLAuth.socket;
    public static ref int Rating => ref Global.Visited != null ? ref Global.Visited.rating : ref Global.My.myELO;

    /// <summary>Another one means that he has gone elsewhere, or plays as somebody else.</summary>
    internal static object Player => Global.Visited ?? (object)Global.My;

    public static ChannelSocket NewSocket() => HLAuth.NewSocket(new Dictionary<string, string> { ["token"] = Token }, Global.Place);

    /// <param name="call">What is asked, with or without the rest of its address.</param>
    internal static bool Hears(string call) => calls.Contains(call.Split('?')[0].Split('/')[^1]);
}
