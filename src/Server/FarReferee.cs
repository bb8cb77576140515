using System.Collections.Concurrent;
using System.Security.Cryptography;

namespace Strovia.Server;

/// <summary>
/// On a server that lends its rooms to the players of another, tells that one who comes and meets here, and who leaves whom: else nobody would be
/// called to his opponent, and no match would count. The sessions of both are a proof, and the secret of this server, which <see cref="Regions"/>
/// asks for: a player has his own session too.
/// </summary>
/// <param name="home">Address of their own server.</param>
internal sealed class FarReferee(string home) : IRoomWitness, IDisposable
{
    public const string Call = "seen_in_room", Question = "may_enter", Refusal = "other_players";
    /// <summary>No match is over earlier, and whoever only measures his line doesn't stay for as long.</summary>
    private static readonly TimeSpan acquaintance = TimeSpan.FromSeconds(10);

    /// <summary>Only their own server hears it.</summary>
    private readonly string secret = RandomNumberGenerator.GetHexString(32);
    private readonly HttpClient client = new() { Timeout = TimeSpan.FromSeconds(10) };
    /// <summary>By account, with the newest session: anybody may have many.</summary>
    private readonly ConcurrentDictionary<string, Player> players = new();
    /// <summary>Accounts in each room.</summary>
    private readonly Dictionary<string, List<string>> rooms = [];

    private sealed record Player(string Session, string Name, int Elo);

    public bool Has(string said) => CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(said), Encoding.UTF8.GetBytes(secret));

    // ---- What it asks ----

    /// <summary>The account of a session, under a name that no account of this server has; null for one that nobody knows.</summary>
    public async Task<string?> WhoIs(string session)
    {
        if (await Ask("", session) is not { } answer || answer["id"] == null) return null;
        string account = $"{home} {answer["id"]}";
        players[account] = new(session, $"{answer["name"]}", (int?)answer["elo"] ?? 0);
        return account;
    }

    /// <summary>Whose session it was when he was last here, so that he needn't wait among strangers. It may have ended.</summary>
    public string? Remember(string session) => players.FirstOrDefault(known => known.Value.Session == session).Key;

    public (string Name, int Elo)? Known(string account) => players.TryGetValue(account, out Player? player) ? (player.Name, player.Elo) : null;

    /// <summary>The room as he may have it. Only their own server knows whom it has brought together there.</summary>
    public async Task<RoomWish> Prepare(RoomWish wish, string account)
    {
        JsonObject? answer = players.TryGetValue(account, out Player? player) ? await Ask(wish.Name, player.Session) : null;
        return answer?["message"]?.ToString() == Refusal ? new("") : answer?["isMatch"] == null ? wish : wish with { Code = "", MaxPlayers = 2 };
    }

    private Task<JsonObject?> Ask(string room, string session) => Regions.Ask(client, $"{home}/api/{Question}?room={Uri.EscapeDataString(room)}", session);

    // ---- What it tells ----

    public void Came(string room, string account)
    {
        lock (rooms)
        {
            if (!rooms.TryGetValue(room, out List<string>? there)) rooms[room] = there = [];
            foreach (string other in there) _ = TellOfMeeting(room, account, other);
            there.Add(account);
        }
        _ = Tell(room, account, "");
    }

    public void Left(string room, string account, IReadOnlyCollection<string> others, bool isLost)
    {
        lock (rooms)
            if (rooms.TryGetValue(room, out List<string>? there) && there.Remove(account) && there.Count == 0) rooms.Remove(room);
        _ = Tell(room, account, isLost ? "lost" : "left", [.. others]);
    }

    private async Task TellOfMeeting(string room, string account, string other)
    {
        await Task.Delay(acquaintance);
        bool areThere;
        lock (rooms) areThere = rooms.TryGetValue(room, out List<string>? there) && there.Contains(account) && there.Contains(other);
        if (areThere) await Tell(room, account, "", other);
    }

    /// <param name="end">How he has left it; empty while he is there.</param>
    private async Task Tell(string room, string account, string end, params string[] others)
    {
        if (!players.TryGetValue(account, out Player? player)) return;                 // he plays on this server
        await Regions.Ask(client, $"{home}/api/{Call}", player.Session, [new(Regions.Secret, secret), new("room", room), new("end", end),
            new("others", string.Join(',', others.Select(other => players.GetValueOrDefault(other)?.Session)))]);      // if it hears nothing, nobody has won
    }

    public void Dispose() => client.Dispose();
}
