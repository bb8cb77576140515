namespace Strovia.Server;

/// <summary>WebSockets of one kind, by account. Over the limit of an account its oldest one ends: it may be broken without anybody knowing yet.</summary>
/// <param name="timeout">After so long without a message a connection ends.</param>
internal sealed class AccountConnections(int maxPerAccount, int maxTextLength, TimeSpan timeout, CancellationToken shutdown)
{
    private readonly Dictionary<string, List<TextConnection>> connectionsByAccount = [];

    /// <param name="accountId">Null without a valid session token.</param>
    public async Task Accept(HttpContext http, string? accountId, Func<string, TextConnection, CancellationToken, Task> serve)
    {
        if (!http.WebSockets.IsWebSocketRequest) http.Response.StatusCode = StatusCodes.Status400BadRequest;
        else if (accountId == null) http.Response.StatusCode = StatusCodes.Status403Forbidden;
        else
        {
            var connection = new TextConnection(await http.WebSockets.AcceptWebSocketAsync(), maxTextLength, timeout, Client.FromContext(http));
            using var cancellation = CancellationTokenSource.CreateLinkedTokenSource(http.RequestAborted, shutdown);
            try
            {
                await serve(accountId, connection, cancellation.Token);
            }
            finally { Remove(accountId, connection); }
        }
    }

    public void Add(string accountId, TextConnection connection)
    {
        lock (connectionsByAccount)
        {
            if (!connectionsByAccount.TryGetValue(accountId, out List<TextConnection>? connections)) connectionsByAccount[accountId] = connections = [];
            connections.Add(connection);
            if (connections.Count <= maxPerAccount) return;
            connections[0].End();
            connections.RemoveAt(0);
        }
    }

    public int Count { get { lock (connectionsByAccount) return connectionsByAccount.Values.Sum(static connections => connections.Count); } }
    public string[] AccountIds { get { lock (connectionsByAccount) return [.. connectionsByAccount.Keys]; } }

    public void Disconnect(string accountId)
    {
        lock (connectionsByAccount) connectionsByAccount.GetValueOrDefault(accountId)?.ForEach(static connection => connection.End());
    }

    private void Remove(string accountId, TextConnection connection)
    {
        lock (connectionsByAccount)
            if (connectionsByAccount.TryGetValue(accountId, out List<TextConnection>? connections) && connections.Remove(connection)
                && connections.Count == 0) connectionsByAccount.Remove(accountId);
    }
}
