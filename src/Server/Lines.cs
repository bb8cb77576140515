using Microsoft.AspNetCore.Http;

namespace Strovia.Server;

/// <summary>
/// Lines of one kind, for players with a session. A few are enough for anybody on all his devices; one more ends the oldest, which may be a
/// broken one that nobody has missed yet.
/// </summary>
/// <param name="patience">For a line that says nothing.</param>
/// <param name="end">Ends all.</param>
internal sealed class Lines(int mostOfAccount, int longestText, TimeSpan patience, CancellationToken end)
{
    private readonly Dictionary<string, List<TextLine>> open = [];

    /// <param name="whoIs">Tells the account of a session; null for one that nobody knows.</param>
    /// <param name="serve">Runs the line to its end.</param>
    public async Task Accept(HttpContext http, Func<string, Task<string?>> whoIs, Func<string, TextLine, CancellationToken, Task> serve)
    {
        if (!http.WebSockets.IsWebSocketRequest) http.Response.StatusCode = StatusCodes.Status400BadRequest;
        else if (await whoIs(http.Request.Query["token"].ToString()) is not { } account) http.Response.StatusCode = StatusCodes.Status403Forbidden;
        else
        {
            Guest guest = Guest.Of(http);
            guest.Know(account);
            // Whoever opens too many waits here. If he were sent away, he would come back at once, and each new connection costs more than his wait.
            while (!await guest.MayOpen(http.RequestAborted)) await Task.Delay(TimeSpan.FromSeconds(1), http.RequestAborted);
            var line = new TextLine(await http.WebSockets.AcceptWebSocketAsync(), longestText, patience, guest);
            using var gone = CancellationTokenSource.CreateLinkedTokenSource(http.RequestAborted, end);
            try
            {
                await serve(account, line, gone.Token);
            }
            finally { Remove(account, line); }
        }
    }

    public void Add(string account, TextLine line)
    {
        lock (open)
        {
            if (!open.TryGetValue(account, out List<TextLine>? own)) open[account] = own = [];
            own.Add(line);
            if (own.Count <= mostOfAccount) return;
            own[0].End();
            own.RemoveAt(0);
        }
    }

    /// <summary>Ends the lines of some accounts.</summary>
    /// <param name="which">Chooses them among those who have one.</param>
    public void End(Func<IEnumerable<string>, IEnumerable<string>> which)
    {
        string[] players;
        lock (open) players = [.. open.Keys];
        if (players.Length == 0) return;
        foreach (string account in which(players))
            lock (open)
                if (open.TryGetValue(account, out List<TextLine>? own)) own.ForEach(static line => line.End());
    }

    private void Remove(string account, TextLine line)
    {
        lock (open)
            if (open.TryGetValue(account, out List<TextLine>? own) && own.Remove(line) && own.Count == 0) open.Remove(account);
    }
}
