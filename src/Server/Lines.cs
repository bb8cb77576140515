namespace Strovia.Server;

/// <summary>
/// The lines of each account. A few are enough for anybody on all his devices; one more ends the oldest, which may be a broken one that
/// nobody has missed yet.
/// </summary>
internal sealed class Lines(int most)
{
    private readonly Dictionary<string, List<CancellationTokenSource>> open = [];

    /// <param name="end">Ends this line.</param>
    public void Add(string account, CancellationTokenSource end)
    {
        lock (open)
        {
            if (!open.TryGetValue(account, out List<CancellationTokenSource>? own)) open[account] = own = [];
            own.Add(end);
            if (own.Count <= most) return;
            _ = own[0].CancelAsync();
            own.RemoveAt(0);
        }
    }

    /// <summary>False for a line that was one too many.</summary>
    public bool Remove(string account, CancellationTokenSource end)
    {
        lock (open)
        {
            if (!open.TryGetValue(account, out List<CancellationTokenSource>? own) || !own.Remove(end)) return false;
            if (own.Count == 0) open.Remove(account);
            return true;
        }
    }
}
