using Strovia.Engine;

namespace Strovia.Server;

/// <summary>
/// On a server that lends its rooms to the players of another, tells that one who comes and meets here, and who leaves whom: else nobody would be
/// called to his opponent, and no match would count. The sessions of both are the proof: only a server on which both play has them.
/// </summary>
/// <param name="home">Address of their own server.</param>
internal sealed class FarReferee(string home) : IRoomWitness, IDisposable
{
    public const string Call = "seen_in_room", Question = "may_enter", Refusal = "other_players";
    /// <summary>No match is over earlier, and whoever only measures his line doesn't stay for as long.</summary>
    private static readonly TimeSpan acquaintance = TimeSpan.FromSeconds(10);

    private readonly HttpClient client = new() { Timeout = TimeSpan.FromSeconds(10) };
    /// <summary>Sessions in each room.</summary>
    private readonly Dictionary<string, List<string>> rooms = [];

    /// <summary>Whether a room is for him too: only their own server knows whom it has brought together there.</summary>
    public async Task<bool> IsFor(string room, string account)
    {
        using var question = new HttpRequestMessage(HttpMethod.Get, $"{home}/api/{Question}?room={Uri.EscapeDataString(room)}")
        {
            Headers = { Authorization = new("Bearer", account) },
        };
        try
        {
            using HttpResponseMessage answer = await client.SendAsync(question);
            return !(await answer.Content.ReadAsStringAsync()).Contains(Refusal);
        }
        catch (Exception e) when (e is HttpRequestException or OperationCanceledException or ObjectDisposedException)
        {
            return true;
        }
    }

    public void Came(string room, string account)
    {
        lock (rooms)
        {
            if (!rooms.TryGetValue(room, out List<string>? there)) rooms[room] = there = [];
            foreach (string other in there) _ = TellOfMeeting(room, account, other);
            there.Add(account);
        }
        _ = Tell(room, account, hasLeft: false);
    }

    public void Left(string room, string account, IReadOnlyCollection<string> others)
    {
        lock (rooms)
            if (rooms.TryGetValue(room, out List<string>? there) && there.Remove(account) && there.Count == 0) rooms.Remove(room);
        _ = Tell(room, account, hasLeft: true, [.. others]);
    }

    private async Task TellOfMeeting(string room, string account, string other)
    {
        await Task.Delay(acquaintance);
        bool areThere;
        lock (rooms) areThere = rooms.TryGetValue(room, out List<string>? there) && there.Contains(account) && there.Contains(other);
        if (areThere) await Tell(room, account, hasLeft: false, other);
    }

    private async Task Tell(string room, string account, bool hasLeft, params string[] others)
    {
        using var said = new HttpRequestMessage(HttpMethod.Post, $"{home}/api/{Call}")
        {
            Headers = { Authorization = new("Bearer", account) },
            Content = new FormUrlEncodedContent([new("room", room), new("left", hasLeft ? "1" : "0"), new("others", string.Join(',', others))]),
        };
        try
        {
            using HttpResponseMessage answer = await client.SendAsync(said);
        }
        catch (Exception e) when (e is HttpRequestException or OperationCanceledException or ObjectDisposedException) { }    // then nobody has won
    }

    public void Dispose() => client.Dispose();
}
