using System.Net.WebSockets;
using System.Text;
using System.Threading.Channels;

namespace Strovia.Server;

/// <summary>A websocket that carries texts. Who doesn't read what he is sent, or says nothing for too long, is cut off.</summary>
internal sealed class TextLine(WebSocket socket, int longestText, TimeSpan patience)
{
    private const int MostWaiting = 1000, FewWaiting = 20;

    private readonly Channel<string> outgoing = Channel.CreateBounded<string>(new BoundedChannelOptions(MostWaiting) { SingleReader = true });

    /// <summary>Texts wait to be sent.</summary>
    public bool IsSlow => outgoing.Reader.Count > FewWaiting;

    public void Send(string text)
    {
        if (!outgoing.Writer.TryWrite(text)) socket.Abort();
    }

    /// <summary>Until the line ends.</summary>
    public async Task Run(Action<string> receive, CancellationToken end)
    {
        using var stop = CancellationTokenSource.CreateLinkedTokenSource(end);
        Task sending = SendAll(stop.Token);
        try
        {
            stop.CancelAfter(patience);
            while (await Read(stop.Token) is { } text)
            {
                stop.CancelAfter(patience);
                receive(text);
            }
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
            if (text.Length > longestText) return null;
            if (part.EndOfMessage) return Encoding.UTF8.GetString(text.GetBuffer(), 0, (int)text.Length);
        }
    }
}
