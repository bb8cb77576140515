namespace Strovia.Game.account;

/// <summary>
/// Where the player meets others, and who he is there. What he owns is kept at home, so a call goes there unless it is one of these: no caller has to
/// think of it.
/// </summary>
public static class Venue
{
    private static readonly string[] calls =
    [
        "start_match", "player_left", "submit_char_elo", "submit_match_result",
        "my_profile", "match_history", "pvp_leaderboard", "char_leaderboard", "myip",
    ];

    /// <summary>The number of his account, as other players know it.</summary>
    public static string Uid => HLAuth.uid();
    public static string Name => HLAuth.getPlayerName(HLAuth.uid()) is { Length: > 0 } name ? name : Global.playerName ?? "";
    public static string Token => HLAuth.token();
    public static ChannelSocket? Socket => HLAuth.socket;
    public static ref int Rating => ref Global.My.myELO;

    public static ChannelSocket NewSocket() => HLAuth.NewSocket(new Dictionary<string, string> { ["token"] = Token }, Global.Place);

    /// <param name="call">What is asked, with or without the rest of its address.</param>
    private static bool Hears(string call) => calls.Contains(call.Split('?')[0].Split('/')[^1]);

    internal static ServerRecord Of(string call) => Hears(call) ? Global.Place : Global.Server;
}
