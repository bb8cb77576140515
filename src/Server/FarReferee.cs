using Strovia.Engine;

namespace Strovia.Server;

/// <summary>
/// On a server that lends its rooms to the players of another, tells that one who meets here, and who leaves whom, so that their matches count.
/// The sessions of both are the proof: only a server on which both play has them.
/// </summary>
/// <param name="home">Address of their own server.</param>
internal sealed class FarReferee(string home) : IRoomWitness, IDisposable
{
    public const string Call = "seen_in_room";
    /// <summary>No match is over earlier, and whoever only measures his line doesn't stay for as long.</summary>
    private static readonly TimeSpan acquaintance = TimeSpan.FromSeconds(10);

    private readonly HttpClient client = new() { Timeout = TimeSpan.FromSeconds(10) };
    /// <summary>Sessions in each room.</summary>
    private readonly Dictionary<string, List<string>> rooms = [];

    public void Came(string room, string account)
    {
        lock (rooms)
        {
            if (!rooms.TryGetValue(room, out List<string>? there)) rooms[room] = there = [];
            foreach (string other in there) _ = TellOfMeeting(room, account, other);
            there.Add(account);
        }
    }

    public void Left(string room, string account, IReadOnlyCollection<string> others)
    {
        lock (rooms)
            if (rooms.TryGetValue(room, out List<string>? there) && there.Remove(account) && there.Count == 0) rooms.Remove(room);
        foreach (string other in others) _ = Tell(account, other, hasLeft: true);
    }

    private async Task TellOfMeeting(string room, string account, string other)
    {
        await Task.Delay(acquaintance);
        bool areThere;
        lock (rooms) areThere = rooms.TryGetValue(room, out List<string>? there) && there.Contains(account) && there.Contains(other);
        if (areThere) await Tell(account, other, hasLeft: false);
    }

    private async Task Tell(string account, string other, bool hasLeft)
    {
        using var said = new HttpRequestMessage(HttpMethod.Post, $"{home}/api/{Call}")
        {
            Headers = { Authorization = new("Bearer", account) },
            Content = new FormUrlEncodedContent([new("other", other), new("left", hasLeft ? "1" : "0")]),
        };
        try
        {
            using HttpResponseMessage answer = await client.SendAsync(said);
        }
        catch (Exception e) when (e is HttpRequestException or OperationCanceledException or ObjectDisposedException) { }    // then nobody has won
    }

    public void Dispose() => client.Dispose();
}
