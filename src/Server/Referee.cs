using System.Globalization;
using Strovia.Engine;
using Strovia.Game.match;

namespace Strovia.Server;

/// <summary>
/// Looks on in the rooms of this server, so that nobody has to be believed who says that he has won: who left has lost, and else it is as the
/// host's checkpoints say, which all machines follow.
/// </summary>
internal sealed class Referee(TimeProvider clock) : IRoomWitness
{
    private const int MemorySeconds = 120;

    /// <summary>When a player was first seen to lose against another.</summary>
    private readonly Dictionary<(long Winner, long Loser, bool HasLeft), long> seen = [];

    private long Now => clock.GetUtcNow().ToUnixTimeSeconds();

    public void HostSaid(byte[] message, Func<int, string?> accountOf)
    {
        if (GameState.VerdictOf(message) is var (winner, loser)) Note(accountOf(winner), accountOf(loser), hasLeft: false);
    }

    public void Left(string room, string account, IEnumerable<string> others)
    {
        foreach (string other in others) Note(other, account, hasLeft: true);
    }

    private void Note(string? winner, string? loser, bool hasLeft)
    {
        if (!TryRead(winner, out long w) || !TryRead(loser, out long l) || w == l) return;
        lock (seen)
            if (!seen.TryGetValue((w, l, hasLeft), out long when) || Now - when >= Matches.ShortestMatch) seen[(w, l, hasLeft)] = Now;
    }

    private static bool TryRead(string? account, out long uid) => long.TryParse(account, NumberStyles.None, CultureInfo.InvariantCulture, out uid);

    /// <summary>Who of two has won a match that began at a certain time; null when nothing was seen of it.</summary>
    public long? WinnerOf(long first, long second, long begun)
    {
        long firstWon = WonAt(first, second, begun), secondWon = WonAt(second, first, begun);
        return firstWon == secondWon ? null : firstWon < secondWon ? first : second;
    }

    private long WonAt(long winner, long loser, long begun)
    {
        lock (seen)
        {
            long left = seen.TryGetValue((winner, loser, true), out long l) && l >= begun ? l : long.MaxValue;
            return seen.TryGetValue((winner, loser, false), out long f) && f >= begun + Matches.ShortestMatch ? Math.Min(f, left) : left;
        }
    }

    public void Forget()
    {
        long old = Now - MemorySeconds;
        lock (seen)
            foreach (var key in seen.Keys.ToArray())
                if (seen[key] < old) seen.Remove(key);
    }
}
