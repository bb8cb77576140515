using System.Text.Json.Nodes;

namespace Strovia.Server;

/// <summary>
/// Brings those together who look for an opponent. Each tells whose room he has reached, and how well; those with the best way to each other
/// play first. Flagged players only meet their like, and so does everybody who plays another version of the game.
/// </summary>
public sealed class MatchMaking(TimeProvider clock) : ITopic
{
    private const int LongestGame = 40, SlowestPing = 9999;
    /// <summary>Two who haven't found a way to each other's room play all the same: the match has a room of its own.</summary>
    private static readonly TimeSpan timeToMeasure = TimeSpan.FromSeconds(5);
    /// <summary>Searchers give a sign each few seconds. Whose line has broken isn't offered to anybody.</summary>
    private static readonly TimeSpan timeToAnswer = TimeSpan.FromSeconds(12);

    private sealed class Searcher(Member member, string game, DateTimeOffset since)
    {
        public readonly Member Member = member;
        public readonly string Game = game;
        public readonly DateTimeOffset Since = since;
        public DateTimeOffset Heard = since;
        /// <summary>He has got his match; a sign that he sent before he knew doesn't mean another.</summary>
        public bool IsPaired;
        /// <summary>Milliseconds to other players' rooms, by account.</summary>
        public readonly Dictionary<long, int> Ways = [];

        public bool MayMeet(Searcher other) => Member.Player.Flagged == other.Member.Player.Flagged && Game == other.Game;
        public int? WayTo(Searcher other) => Ways.TryGetValue(other.Member.Player.Uid, out int ping) ? ping : null;
    }

    private readonly List<Searcher> searching = [];

    public bool Has(string name) => name == "matchmaking:lobby";

    public void Join(Member member, JsonObject content) => member.Send("after_join", []);

    public JsonObject? Receive(Member member, string message, JsonObject content)
    {
        Searcher? own = searching.Find(s => s.Member == member);
        if (own != null) own.Heard = clock.GetUtcNow();
        switch (message)
        {
            case "start_search" when own == null:
                searching.RemoveAll(s => s.Member.Player.Uid == member.Player.Uid);     // he plays on one device
                string game = content["game"]?.ToString() ?? "";
                searching.Add(new(member, game[..Math.Min(game.Length, LongestGame)], clock.GetUtcNow()));
                break;
            case "leave_search": Leave(member); break;
            case "addRoom" when own != null && content["ownerID"] is JsonValue value && value.TryGetValue(out long owner)
                && searching.Exists(s => s.Member.Player.Uid == owner):
                own.Ways[owner] = content["ping"] is JsonValue ping && ping.TryGetValue(out int trip) ? Math.Clamp(trip, 0, SlowestPing) : SlowestPing;
                break;
        }
        return null;
    }

    public void Leave(Member member) => searching.RemoveAll(s => s.Member == member);

    public void Tick()
    {
        DateTimeOffset now = clock.GetUtcNow();
        Searcher[] there = [.. searching.Where(s => !s.IsPaired && now - s.Heard < timeToAnswer)];
        var pairs = from a in there
                    from b in there
                    where a.Since <= b.Since && a != b && a.MayMeet(b)
                    let way = b.WayTo(a) ?? a.WayTo(b)
                    where way != null || now - b.Since >= timeToMeasure
                    orderby way ?? int.MaxValue
                    select (a, b);
        foreach (var (a, b) in pairs.ToArray())
            if (!a.IsPaired && !b.IsPaired) Pair(a, b);
    }

    private static void Pair(Searcher a, Searcher b)
    {
        var match = new JsonObject { ["room"] = $"{a.Member.Player.Uid}_{Guid.NewGuid()}" };
        foreach (Searcher player in (Searcher[])[a, b])
        {
            player.IsPaired = true;
            player.Member.Send("match_found", match);
        }
    }
}
