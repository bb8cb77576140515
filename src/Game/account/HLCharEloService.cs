using System.Text.Json;
using System.Text.Json.Nodes;

namespace Strovia.Game.account;

/// <summary>Reports who won with which fighters.</summary>
public sealed class HLCharEloService
{
    /// <summary>Members in the order and with the names that the server reads.</summary>
    public sealed record CharMatchResult(string match_id, int winner_id, int loser_id, string[] winner_chars, string[] loser_chars);

    /// <summary>Screens that show ratings hear of a new one.</summary>
    public Task<(bool, JsonObject?, JsonObject?)> SubmitCharMatchResult(
        string matchId, int winnerId, int loserId, string[] winnerChars, string[] loserChars)
    {
        Services.Log.Line($"ELO char server {matchId} {winnerId} {loserId} "
            + $"winner_chars=[{string.Join(",", winnerChars)}] loser_chars=[{string.Join(",", loserChars)}]");
        var done = new TaskCompletionSource<(bool, JsonObject?, JsonObject?)>();
        var result = new CharMatchResult(matchId, winnerId, loserId, winnerChars, loserChars);
        HLServer.Send(HLServer.Post("submit_char_elo").JsonBody(JsonSerializer.Serialize(result))).Then(answer =>
        {
            var reply = new ServerReply(answer);
            if (reply.IsOk) HLGetServerWalletInfo.serverUpdated?.Invoke();
            else Services.Log.Line("Char ELO update failed: " + answer.Error);
            done.SetResult((reply.IsOk, reply.Content["winner_char_elos"] as JsonObject, reply.Content["loser_char_elos"] as JsonObject));
        });
        return done.Task;
    }
}
