using System.Net.WebSockets;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Threading.Channels;

namespace Strovia.Server;

/// <summary>One websocket. A player who doesn't read what he is sent is cut off.</summary>
internal sealed class PlayerLine(Player player, WebSocket socket)
{
    private const int LargestMessage = 64 << 10, MostWaiting = 1000;

    private readonly Channel<string> outgoing = Channel.CreateBounded<string>(new BoundedChannelOptions(MostWaiting) { SingleReader = true });

    public Player Player => player;
    public Dictionary<string, Member> Members { get; } = [];

    public void Send(JsonArray message)
    {
        if (!outgoing.Writer.TryWrite(message.ToJsonString())) socket.Abort();
    }

    public void Reply(JsonArray asked, string status, JsonObject? content = null) => Send(new(asked[0]?.DeepClone(), asked[1]?.DeepClone(),
        asked[2]?.DeepClone(), "phx_reply", new JsonObject { ["status"] = status, ["response"] = content ?? [] }));

    /// <summary>Until the line ends.</summary>
    public async Task Run(Action<JsonArray> receive, CancellationToken end)
    {
        using var stop = CancellationTokenSource.CreateLinkedTokenSource(end);
        Task sending = SendAll(stop.Token);
        try
        {
            while (await Read(stop.Token) is { } text)
                if (Parse(text) is { } message) receive(message);
            if (socket.State == WebSocketState.CloseReceived) await socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, stop.Token);
        }
        catch (Exception e) when (e is WebSocketException or OperationCanceledException) { }        // he is gone
        finally
        {
            await stop.CancelAsync();
            await sending;
            socket.Dispose();
        }
    }

    private async Task SendAll(CancellationToken end)
    {
        try
        {
            await foreach (string text in outgoing.Reader.ReadAllAsync(end))
                await socket.SendAsync(Encoding.UTF8.GetBytes(text), WebSocketMessageType.Text, true, end);
        }
        catch (Exception e) when (e is WebSocketException or OperationCanceledException) { }
    }

    private async Task<string?> Read(CancellationToken end)
    {
        var buffer = new byte[4096];
        using var text = new MemoryStream();
        while (true)
        {
            ValueWebSocketReceiveResult part = await socket.ReceiveAsync(buffer.AsMemory(), end);
            if (part.MessageType == WebSocketMessageType.Close) return null;
            text.Write(buffer, 0, part.Count);
            if (text.Length > LargestMessage) return null;
            if (part.EndOfMessage) return Encoding.UTF8.GetString(text.GetBuffer(), 0, (int)text.Length);
        }
    }

    private static JsonArray? Parse(string text)
    {
        try { return JsonNode.Parse(text) is JsonArray { Count: 5 } message ? message : null; }
        catch (JsonException) { return null; }
    }
}
