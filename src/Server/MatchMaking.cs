using System.Text.Json.Nodes;
using Strovia.Engine;

namespace Strovia.Server;

/// <summary>
/// Brings those together who look for an opponent. Each tells whose room he has reached, and how well; those with the best way to each other
/// play first. Flagged players only meet their like, and so does everybody who plays another version of the game. Whoever was found and
/// didn't come to the match, or didn't stay, waits behind all others, and longer each time. Whoever was left alone there is the first to get
/// an opponent who has come to his own.
/// </summary>
public sealed class MatchMaking(TimeProvider clock) : ITopic, IRoomWitness
{
    private const int LongestGame = 40, SlowestPing = 9999, MostWays = 50;
    /// <summary>Two who haven't found a way to each other's room play all the same: the match has a room of its own.</summary>
    private static readonly TimeSpan timeToMeasure = TimeSpan.FromSeconds(5);
    /// <summary>Searchers give a sign each few seconds. Whose line has broken isn't offered to anybody.</summary>
    private static readonly TimeSpan timeToAnswer = TimeSpan.FromSeconds(12);
    /// <summary>For whoever has let an opponent down once. It doubles with each further time, and is forgotten after an hour.</summary>
    private static readonly TimeSpan firstPenalty = TimeSpan.FromSeconds(15), memory = TimeSpan.FromHours(1);
    /// <summary>No match is over earlier.</summary>
    private static readonly TimeSpan shortestMatch = TimeSpan.FromSeconds(Matches.ShortestMatch);

    private sealed class Searcher(Member member, string game, DateTimeOffset since)
    {
        public readonly Member Member = member;
        public readonly (bool, string) Terms = (member.Player.Flagged, game);
        public readonly DateTimeOffset Since = since;
        public DateTimeOffset Heard = since;
        /// <summary>He has got his match; a sign that he sent before he knew doesn't mean another.</summary>
        public bool IsPaired;
        /// <summary>He may be found now.</summary>
        public bool IsReady;
        /// <summary>Milliseconds to other players' rooms, by account.</summary>
        public readonly Dictionary<long, int> Ways = [];

        public long Uid => Member.Player.Uid;
    }

    private sealed record Match(string Room, DateTimeOffset Found)
    {
        /// <summary>The accounts that came and stayed.</summary>
        public readonly HashSet<string> There = [];
    }

    private enum Trust { LeftAlone, Came, Unknown }

    /// <summary>By account: everybody plays on one device.</summary>
    private readonly Dictionary<long, Searcher> searching = [];
    /// <summary>
    /// The last match of each account, and how often in a row he has let his opponent down, with it and before it. It counts until he comes, and
    /// again if he leaves early.
    /// </summary>
    private readonly Dictionary<string, (Match Match, int Missed, int Before)> found = [];

    public bool Has(string name) => name == "matchmaking:lobby";

    public void Join(Member member, JsonObject content) => member.Send("after_join", []);

    public JsonObject? Receive(Member member, string message, JsonObject content)
    {
        lock (searching)
        {
            Searcher? own = Of(member);
            if (own != null) own.Heard = clock.GetUtcNow();
            switch (message)
            {
                case "start_search" when own == null:
                    string game = content["game"]?.ToString() ?? "";
                    searching[member.Player.Uid] = new(member, game[..Math.Min(game.Length, LongestGame)], clock.GetUtcNow());
                    break;
                case "leave_search": Leave(member); break;
                case "addRoom" when own?.Ways.Count < MostWays && content["ownerID"] is JsonValue value && value.TryGetValue(out long owner)
                    && searching.ContainsKey(owner):
                    own.Ways[owner] = content["ping"] is JsonValue ping && ping.TryGetValue(out int trip) ? Math.Clamp(trip, 0, SlowestPing) : SlowestPing;
                    break;
            }
        }
        return null;
    }

    private Searcher? Of(Member member) => searching.TryGetValue(member.Player.Uid, out Searcher? own) && own.Member == member ? own : null;

    public void Leave(Member member)
    {
        lock (searching)
            if (Of(member) != null) searching.Remove(member.Player.Uid);
    }

    // ---- Whether they come ----

    public void Came(string room, string account)
    {
        lock (searching)
            if (found.TryGetValue(account, out var last) && last.Match.Room == room)
            {
                last.Match.There.Add(account);
                found[account] = last with { Missed = 0 };
            }
    }

    public void Left(string room, string account, IEnumerable<string> others)
    {
        lock (searching)
            if (found.TryGetValue(account, out var last) && last.Match.Room == room && clock.GetUtcNow() - last.Match.Found < shortestMatch)
            {
                last.Match.There.Remove(account);
                found[account] = last with { Missed = last.Before + 1 };
            }
    }

    private TimeSpan Penalty(Searcher s) =>
        found.GetValueOrDefault($"{s.Uid}").Missed is > 0 and var missed ? firstPenalty * (1 << Math.Min(missed - 1, 10)) : default;

    private Trust TrustIn(Searcher s) =>
        !found.TryGetValue($"{s.Uid}", out var last) || last.Missed > 0 ? Trust.Unknown : last.Match.There.Count == 1 ? Trust.LeftAlone : Trust.Came;

    // ---- Pairs ----

    public void Tick()
    {
        lock (searching)
        {
            DateTimeOffset now = clock.GetUtcNow();
            foreach ((string account, var last) in found)
                if (now - last.Match.Found > memory) found.Remove(account);
            foreach (Searcher s in searching.Values) s.IsReady = !s.IsPaired && now - s.Heard < timeToAnswer && now - s.Since >= Penalty(s);
            Searcher[] there = [.. searching.Values.Where(static s => s.IsReady).OrderBy(Penalty).ThenBy(TrustIn).ThenBy(static s => s.Since)];
            var ways = from a in there
                       from way in a.Ways
                       let b = searching.GetValueOrDefault(way.Key)
                       where b is { IsReady: true } && b != a && b.Terms == a.Terms
                       orderby TrustIn(a) + (int)TrustIn(b) > Trust.Came, way.Value
                       select (a, b);
            foreach (var (a, b) in ways.ToArray())
                if (!a.IsPaired && !b.IsPaired) Pair(a, b, now);
            var patient = there.Where(s => !s.IsPaired && now - s.Since >= timeToMeasure);
            foreach (Searcher[] two in patient.GroupBy(static s => s.Terms).SelectMany(static like => like.Chunk(2)).ToArray())
                if (two is [var a, var b]) Pair(a, b, now);
        }
    }

    private void Pair(Searcher a, Searcher b, DateTimeOffset now)
    {
        var match = new Match($"{a.Uid}_{Guid.NewGuid()}", now);
        foreach (Searcher player in (Searcher[])[a, b])
        {
            player.IsPaired = true;
            string account = $"{player.Uid}";
            int missed = found.GetValueOrDefault(account).Missed;
            found[account] = (match, missed + 1, missed);
            player.Member.Send("match_found", new() { ["room"] = match.Room });
        }
    }
}
