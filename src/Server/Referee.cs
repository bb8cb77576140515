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
    /// <summary>When a server of another region has seen two in one room.</summary>
    private readonly Dictionary<(string, string), long> farMeetings = [];

    private long Now => clock.GetUtcNow().ToUnixTimeSeconds();

    public void Came(string room, string account)
    {
        lock (left)
        {
            if (!rooms.TryGetValue(account, out List<string>? own)) rooms[account] = own = [];
            own.Add(room);
        }
    }

    public void Left(string room, string account, IReadOnlyCollection<string> others, bool isLost)
    {
        lock (left)
        {
            if (rooms.TryGetValue(account, out List<string>? own) && own.Remove(room) && own.Count == 0) rooms.Remove(account);
            foreach (string other in others) left[(account, other)] = Now;
        }
    }

    /// <summary>A server of another region has seen that two are in one room, or that one has left the other; see <see cref="FarReferee"/>.</summary>
    public void Hear(long who, long whom, bool hasLeft)
    {
        lock (left)
        {
            farMeetings[(Name(who), Name(whom))] = farMeetings[(Name(whom), Name(who))] = Now;
            if (hasLeft) left[(Name(who), Name(whom))] = Now;
        }
    }

    private static string Name(long player) => player.ToString(CultureInfo.InvariantCulture);

    /// <summary>Whether two are in the same room now, or were in another region since a certain time.</summary>
    public bool SeesTogether(long first, long second, long since)
    {
        lock (left)
            return (rooms.TryGetValue(Name(first), out List<string>? own) && rooms.TryGetValue(Name(second), out List<string>? others)
                && own.Exists(others.Contains)) || (farMeetings.TryGetValue((Name(first), Name(second)), out long when) && when >= since && when <= Now);
    }

    /// <summary>When somebody has left another; null if he hasn't since a certain time. A clock that was ahead may have been set right meanwhile.</summary>
    public long? WhenLeft(long who, long whom, long since)
    {
        lock (left) return left.TryGetValue((Name(who), Name(whom)), out long when) && when >= since && when <= Now ? when : null;
    }

    public void Forget()
    {
        long old = Now - MemorySeconds;
        lock (left)
            foreach (Dictionary<(string, string), long> seen in (Dictionary<(string, string), long>[])[left, farMeetings])
                foreach (var (pair, when) in seen)
                    if (when < old || when > Now) seen.Remove(pair);
    }
}
