namespace Strovia.Server;

/// <summary>WebSockets of one kind, by account. Over the limit of an account its oldest one ends: it may be broken without anybody knowing yet.</summary>
/// <param name="patience">After so long without a message a connection ends.</param>
internal sealed class Lines(int mostOfAccount, int longestText, TimeSpan patience, CancellationToken end)
{
    private readonly Dictionary<string, List<TextLine>> open = [];

    /// <param name="account">Null without a valid session token.</param>
    public async Task Accept(HttpContext http, string? account, Func<string, TextLine, CancellationToken, Task> serve)
    {
        if (!http.WebSockets.IsWebSocketRequest) http.Response.StatusCode = StatusCodes.Status400BadRequest;
        else if (account == null) http.Response.StatusCode = StatusCodes.Status403Forbidden;
        else
        {
            var line = new TextLine(await http.WebSockets.AcceptWebSocketAsync(), longestText, patience, Guest.Of(http));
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

    public int Count { get { lock (open) return open.Values.Sum(static own => own.Count); } }
    public string[] Accounts { get { lock (open) return [.. open.Keys]; } }

    public void End(string account)
    {
        lock (open) open.GetValueOrDefault(account)?.ForEach(static line => line.End());
    }

    private void Remove(string account, TextLine line)
    {
        lock (open)
            if (open.TryGetValue(account, out List<TextLine>? own) && own.Remove(line) && own.Count == 0) open.Remove(account);
    }
}
