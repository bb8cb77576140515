using System.Text.Json.Nodes;

namespace Strovia.Game.account;

/// <summary>Reports the result of a match with the fighters of both players.</summary>
public sealed class HLCharEloService
{
    /// <summary>Members in the order and with the names that the server reads.</summary>
    public sealed record CharMatchResult(string match_id, int winner_id, int loser_id, string[] winner_chars, string[] loser_chars);

    public Task<(bool, JsonObject?, JsonObject?)> SubmitCharMatchResult(
        string matchId, int winnerId, int loserId, string[] winnerChars, string[] loserChars)
    {
        Services.Log.Info($"ELO char server {matchId} {winnerId} {loserId} "
            + $"winner_chars=[{string.Join(",", winnerChars)}] loser_chars=[{string.Join(",", loserChars)}]");
        return HLEloService.Submit("submit_char_elo", new CharMatchResult(matchId, winnerId, loserId, winnerChars, loserChars), "Char ELO update failed: ",
            static reply => (reply.IsOk, reply.Content["winner_char_elos"] as JsonObject, reply.Content["loser_char_elos"] as JsonObject));
    }
}
