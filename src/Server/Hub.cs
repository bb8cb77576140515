using System.Text.Json.Nodes;
using Microsoft.AspNetCore.Http;

namespace Strovia.Server;

/// <summary>
/// The lines to all players. On each they join topics and talk there, in messages of five parts: join, number, topic, event, content.
/// Topics are taken care of one message at a time.
/// </summary>
public sealed class Hub
{
    private const int MostLines = 6;

    private readonly CancellationTokenSource end = new();
    private readonly Lines open = new(MostLines);
    private readonly Func<string, Task<Account?>> whoIs;
    private readonly Limits limits;
    private readonly TimeProvider time;
    private readonly List<ITopic> topics = [];
    private readonly Lock gate = new();
    private ITimer? clock;
    private int lines;

    internal Hub(Func<string, Task<Account?>> whoIs, Limits limits, TimeProvider time) => (this.whoIs, this.limits, this.time) = (whoIs, limits, time);

    /// <summary>Players on the line.</summary>
    public int Count => Volatile.Read(ref lines);

    public void Add(ITopic topic) => topics.Add(topic);

    internal void Open() =>
        clock = time.CreateTimer(_ => { lock (gate) topics.ForEach(static t => t.Tick()); }, null, TimeSpan.FromSeconds(1), TimeSpan.FromSeconds(1));

    /// <summary>Ends all lines.</summary>
    internal void Close()
    {
        clock?.Dispose();
        end.Cancel();
    }

    /// <summary>Opens a line for a known session and refuses it to anybody else.</summary>
    internal async Task Accept(HttpContext http)
    {
        if (!http.WebSockets.IsWebSocketRequest)
        {
            http.Response.StatusCode = StatusCodes.Status400BadRequest;
            return;
        }
        if (await whoIs(http.Request.Query["token"].ToString()) is not { } player)
        {
            http.Response.StatusCode = StatusCodes.Status403Forbidden;
            return;
        }
        if (!limits.MayConnect($"{player.Uid}", http)) return;
        var line = new PlayerLine(player, await http.WebSockets.AcceptWebSocketAsync());
        using var gone = CancellationTokenSource.CreateLinkedTokenSource(http.RequestAborted, end.Token);
        Interlocked.Increment(ref lines);
        open.Add($"{player.Uid}", gone);
        try
        {
            await line.Run(message => { lock (gate) Receive(line, message); }, gone.Token);
        }
        finally
        {
            Interlocked.Decrement(ref lines);
            open.Remove($"{player.Uid}", gone);
            lock (gate) foreach (Member member in line.Members.Values.ToArray()) Leave(member);
        }
    }

    private void Receive(PlayerLine line, JsonArray message)
    {
        string topic = message[2]?.ToString() ?? "", name = message[3]?.ToString() ?? "";
        JsonObject content = message[4] as JsonObject ?? [];
        line.Members.TryGetValue(topic, out Member? member);
        switch (name)
        {
            case "heartbeat" when topic == "phoenix": line.Reply(message, "ok"); break;
            case "phx_join": Join(line, message, topic, content); break;
            case "phx_leave":
                if (member != null) Leave(member);
                line.Reply(message, "ok");
                break;
            default:
                if (member == null) line.Reply(message, "error", new() { ["reason"] = "unmatched topic" });
                else line.Reply(message, "ok", member.Topic.Receive(member, name, content));
                break;
        }
    }

    private void Join(PlayerLine line, JsonArray message, string name, JsonObject content)
    {
        if (topics.Find(t => t.Has(name)) is not { } topic)
        {
            line.Reply(message, "error", new() { ["reason"] = "unmatched topic" });
            return;
        }
        if (line.Members.TryGetValue(name, out Member? before)) Leave(before);
        Member member = line.Members[name] = new(line, topic, name, message[0]?.ToString());
        line.Reply(message, "ok");
        topic.Join(member, content);
    }

    private static void Leave(Member member)
    {
        if (member.Line.Members.Remove(member.Name)) member.Topic.Leave(member);
    }
}
