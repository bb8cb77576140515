using System.Globalization;
using Strovia.Engine;

namespace Strovia.Server;

/// <summary>
/// Looks on in the rooms of this server, so that nobody has to be believed who says that he has won. It knows who is in a room with whom, and
/// who has left another. What is said in a room counts for nothing: a host can say anything.
/// </summary>
internal sealed class Referee(TimeProvider clock) : IRoomWitness
{
    private const int MemorySeconds = 120;

    /// <summary>The rooms in which somebody is, one for each of his lines.</summary>
    private readonly Dictionary<string, List<string>> rooms = [];
    /// <summary>When somebody has left another.</summary>
    private readonly Dictionary<(string Who, string Whom), long> left = [];

    private long Now => clock.GetUtcNow().ToUnixTimeSeconds();

    public void Came(string room, string account)
    {
        lock (left)
        {
            if (!rooms.TryGetValue(account, out List<string>? own)) rooms[account] = own = [];
            own.Add(room);
        }
    }

    public void Left(string room, string account, IReadOnlyCollection<string> others)
    {
        lock (left)
        {
            if (rooms.TryGetValue(account, out List<string>? own) && own.Remove(room) && own.Count == 0) rooms.Remove(account);
            foreach (string other in others) left[(account, other)] = Now;
        }
    }

    private static string Name(long player) => player.ToString(CultureInfo.InvariantCulture);

    /// <summary>Whether two are in the same room now.</summary>
    public bool SeesTogether(long first, long second)
    {
        lock (left)
            return rooms.TryGetValue(Name(first), out List<string>? own) && rooms.TryGetValue(Name(second), out List<string>? others)
                && own.Exists(others.Contains);
    }

    /// <summary>Whether somebody has left another since a certain time.</summary>
    public bool SawLeave(long who, long whom, long since)
    {
        lock (left) return left.TryGetValue((Name(who), Name(whom)), out long when) && when >= since;
    }

    public void Forget()
    {
        long old = Now - MemorySeconds;
        lock (left)
            foreach (var (pair, when) in left)
                if (when < old) left.Remove(pair);
    }
}
