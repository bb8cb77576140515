namespace Strovia.Server;

/// <summary>
/// The lines of each account. A few are enough for anybody on all his devices; one more ends the oldest, which may be a broken one that
/// nobody has missed yet.
/// </summary>
internal sealed class Lines(int most)
{
    private readonly Dictionary<string, List<CancellationTokenSource>> open = [];

    /// <param name="end">Ends this line.</param>
    public async Task Hold(string account, CancellationTokenSource end, Func<Task> talk)
    {
        Add(account, end);
        try
        {
            await talk();
        }
        finally { Remove(account, end); }
    }

    private void Add(string account, CancellationTokenSource end)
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

    private void Remove(string account, CancellationTokenSource end)
    {
        lock (open)
            if (open.TryGetValue(account, out List<CancellationTokenSource>? own) && own.Remove(end) && own.Count == 0) open.Remove(account);
    }
}
