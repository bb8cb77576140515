namespace Strovia.Server;

/// <summary>WebSockets on which players join topics and send messages (publish-subscribe) of five parts: join, number, topic, event, content.</summary>
public sealed class Hub
{
    private const int MostLines = 6, LargestMessage = 64 << 10;
    /// <summary>Topics that one connection may join. A game needs one or two.</summary>
    private const int MostTopics = 6;
    private static readonly TimeSpan patience = TimeSpan.FromSeconds(90);       // three heartbeats

    private readonly CancellationTokenSource end = new();
    private readonly Func<string, Task<Account?>> whoIs;
    private readonly TimeProvider time;
    private readonly List<ITopic> topics = [];
    private readonly Lock ticking = new();
    private ITimer? clock;

    internal Hub(Func<string, Task<Account?>> whoIs, TimeProvider time)
    {
        (this.whoIs, this.time) = (whoIs, time);
        Lines = new(MostLines, LargestMessage, patience, end.Token);
    }

    internal Lines Lines { get; }

    public void Add(ITopic topic) => topics.Add(topic);

    internal void Open() => clock = time.CreateTimer(_ => Tick(), null, TimeSpan.FromSeconds(1), TimeSpan.FromSeconds(1));

    private void Tick()
    {
        if (!ticking.TryEnter()) return;                    // the last tick isn't finished
        try
        {
            topics.ForEach(static t => t.Tick());
        }
        finally { ticking.Exit(); }
    }

    internal void Close()
    {
        clock?.Dispose();
        end.Cancel();
    }

    internal async Task Accept(HttpContext http)
    {
        Account? player = await whoIs(Call.Of(http).Token);
        await Lines.Accept(http, player == null ? null : $"{player.Uid}", async (account, text, gone) =>
        {
            var line = new PlayerLine(player!, text);
            Lines.Add(account, text);
            try
            {
                await line.Run(message => Receive(line, message), gone);
            }
            finally
            {
                foreach (Member member in line.Members.Values.ToArray()) Leave(member);
            }
        });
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
        if (line.Members.TryGetValue(name, out Member? before)) Leave(before);
        if (topics.Find(t => t.Has(name)) is not { } topic || line.Members.Count >= MostTopics)
        {
            line.Reply(message, "error", new() { ["reason"] = "unmatched topic" });
            return;
        }
        Member member = line.Members[name] = new(line, topic, name, message[0]?.ToString());
        line.Reply(message, "ok");
        topic.Join(member, content);
    }

    private static void Leave(Member member)
    {
        if (member.Line.Members.Remove(member.Name)) member.Topic.Leave(member);
    }
}
