using System.Diagnostics;
using System.Net.WebSockets;
using System.Text;
using System.Threading.Channels;

namespace Strovia.Server;

/// <summary>
/// A websocket that carries texts. Who doesn't read what he is sent, or says nothing for too long, is cut off. Who talks too much is heard
/// late: what is over his measure waits on his own machine, so a flood reaches nobody.
/// </summary>
/// <param name="perSecond">Short texts that are read in a second; a long one counts for several.</param>
internal sealed class TextLine(WebSocket socket, int longestText, TimeSpan patience, int perSecond)
{
    private const int MostWaiting = 2000, FewWaiting = 20, ShortText = 1024;
    /// <summary>Seconds of talk that may come at once, as after a break of the line.</summary>
    private const double Burst = 2;
    private static readonly TimeSpan restBetweenLists = TimeSpan.FromSeconds(0.5);

    private readonly Channel<string> outgoing = Channel.CreateBounded<string>(new BoundedChannelOptions(MostWaiting) { SingleReader = true });
    /// <summary>Lists that were sent a moment ago, each with its newest state if it has changed since.</summary>
    private readonly Dictionary<string, Func<string>?> resting = [];
    private long lastHeard = Stopwatch.GetTimestamp();
    private double ahead;

    /// <summary>Texts wait to be sent.</summary>
    public bool IsSlow => outgoing.Reader.Count > FewWaiting;

    public void Send(string text)
    {
        if (!outgoing.Writer.TryWrite(text)) socket.Abort();
    }

    /// <summary>Sends a list that may change often: at once, and then only its newest state after each rest.</summary>
    public void SendNewest(string list, Func<string> text)
    {
        lock (resting)
        {
            bool rests = resting.ContainsKey(list);
            resting[list] = rests ? text : null;
            if (rests) return;
        }
        Send(text());
        _ = Rest(list);
    }

    private async Task Rest(string list)
    {
        await Task.Delay(restBetweenLists);
        Func<string>? newest;
        lock (resting) resting.Remove(list, out newest);
        if (newest != null) SendNewest(list, newest);
    }

    /// <summary>Until the line ends.</summary>
    /// <returns>Whether the other has closed it, and not a break.</returns>
    public async Task<bool> Run(Action<string> receive, CancellationToken end)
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
                await WaitForTurn(text, stop.Token);
            }
            if (socket.State != WebSocketState.CloseReceived) return false;
            await socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, stop.Token);
            return true;
        }
        catch (Exception e) when (e is WebSocketException or OperationCanceledException)
        {
            return false;
        }
        finally
        {
            await stop.CancelAsync();
            await sending;
            socket.Dispose();
        }
    }

    private Task WaitForTurn(string text, CancellationToken end)
    {
        ahead = Math.Max(0, ahead - Stopwatch.GetElapsedTime(lastHeard).TotalSeconds) + (1.0 + text.Length / ShortText) / perSecond;
        lastHeard = Stopwatch.GetTimestamp();
        return ahead > Burst ? Task.Delay(TimeSpan.FromSeconds(ahead - Burst), end) : Task.CompletedTask;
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
