using System.Diagnostics;
using System.Text.Json.Nodes;
using Strovia.Game.core;

namespace Strovia.Server;

/// <summary>
/// Who is in a lobby, where, and on how good a line. Whoever comes is told at once who was there; all hear of changes with the next second, so
/// that coming and going costs the same in a full lobby as in an empty one.
/// </summary>
/// <param name="playing">People in the rooms of this server, who have left the lobby.</param>
public sealed class LobbyPresence(Func<long, Account?> find, Func<int> playing) : ITopic
{
    private const int LongestTopic = 20, LongestRegion = 8, SlowestPing = 9999;
    /// <summary>What it costs to tell something new of oneself, since all get a new list. A game does it every few seconds.</summary>
    private const int News = 8 << 10;
    /// <summary>Bytes of lists that are sent in a second. In a huge lobby they come more seldom.</summary>
    private const double ListsPerSecond = 20e6;

    private sealed class Lobby
    {
        public readonly Dictionary<Member, string> Present = [];
        public string List = "";
        public bool HasChanged;
        public long Next;
    }

    private readonly Dictionary<string, Lobby> lobbies = [];

    public bool Has(string name) => name.Length <= LongestTopic
        && (name.StartsWith("lobby:PVP", StringComparison.Ordinal) || name.StartsWith("lobby:COOP", StringComparison.Ordinal));

    public void Join(Member member, JsonObject content)
    {
        if (Show(member, new()) is { Length: > 0 } list) member.SendNewest("presence_state", list);
    }

    public JsonObject? Receive(Member member, string message, JsonObject content)
    {
        if (message != "update" || content["ping"] is not JsonValue ping || !ping.TryGetValue(out int milliseconds)) return null;
        string region = content["region"]?.ToString() ?? "";
        Show(member, new()
        {
            ["ping"] = Math.Clamp(milliseconds, 0, SlowestPing), ["region"] = region[..Math.Min(region.Length, LongestRegion)],
            ["opens"] = content["opens"] is JsonValue opens && opens.TryGetValue(out bool isOpening) && isOpening,      // a room, soon
        });
        return null;
    }

    /// <summary>He may have fought since his line was opened, and the other may have reported it late.</summary>
    /// <returns>Who was there when all were told last.</returns>
    private string Show(Member member, JsonObject state)
    {
        Guest.Served?.Cause(News);
        Account player = find(member.Player.Uid) ?? member.Player;
        (state["name"], state["elo"]) = (player.Name, player.Elo);
        string shown = $"\"{player.Uid}\":{{\"metas\":[{state.ToJsonString()}]}}";
        lock (lobbies)
        {
            if (!lobbies.TryGetValue(member.Name, out Lobby? lobby)) lobbies[member.Name] = lobby = new();
            lobby.Present[member] = shown;
            lobby.HasChanged = true;
            return lobby.List;
        }
    }

    public void Leave(Member member)
    {
        lock (lobbies)
        {
            if (!lobbies.TryGetValue(member.Name, out Lobby? lobby) || !lobby.Present.Remove(member)) return;
            lobby.HasChanged = true;
            if (lobby.Present.Count == 0) lobbies.Remove(member.Name);
        }
    }

    public void Tick()
    {
        long now = Stopwatch.GetTimestamp();
        List<(Lobby Lobby, KeyValuePair<Member, string>[] There)> news = [];
        lock (lobbies)
            foreach (Lobby lobby in lobbies.Values)
            {
                if (!lobby.HasChanged || now < lobby.Next) continue;
                lobby.HasChanged = false;
                news.Add((lobby, [.. lobby.Present]));
            }
        if (news.Count == 0) return;
        string rooms = $"{{\"regionRoomCount\":{{\"{DeviceSettings.HomeRegion}\":{playing()}}}";
        foreach ((Lobby lobby, KeyValuePair<Member, string>[] there) in news)
        {
            lobby.List = $"{rooms},{string.Join(',', there.DistinctBy(static t => t.Key.Player.Uid).Select(static t => t.Value))}}}";
            lobby.Next = now + (long)(there.Length * lobby.List.Length / ListsPerSecond * Stopwatch.Frequency);
            foreach ((Member member, _) in there) member.SendNewest("presence_state", lobby.List);
        }
    }
}
