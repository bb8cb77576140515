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
    /// <summary>
    /// Bytes that may wait for one who reads slowly: what is said in ten seconds, several times over. When those who don't read hold up a lot
    /// altogether, each may only have a little.
    /// </summary>
    private const int MostWaiting = 512 << 10, LittleWaiting = 32 << 10, MostEverywhere = 48 << 20;
    private const int MostTexts = 2000, FewTexts = 20, ShortText = 256;
    /// <summary>Seconds of talk that may come at once, as after a break of the line.</summary>
    private const double Burst = 2;
    private static readonly TimeSpan restBetweenLists = TimeSpan.FromSeconds(0.5);
    private static long everywhere;

    private readonly Channel<byte[]> outgoing = Channel.CreateBounded<byte[]>(new BoundedChannelOptions(MostTexts));
    /// <summary>Lists that were sent a moment ago, each with its newest state if it has changed since.</summary>
    private readonly Dictionary<string, Func<byte[]>?> resting = [];
    private readonly byte[] buffer = new byte[4096];
    private long lastHeard = Stopwatch.GetTimestamp(), waiting;
    private double ahead;

    /// <summary>Texts wait to be sent.</summary>
    public bool IsSlow => outgoing.Reader.Count > FewTexts;

    public void Send(byte[] text)
    {
        Count(text.Length);
        int most = Volatile.Read(ref everywhere) > MostEverywhere ? LittleWaiting : MostWaiting;
        if (Volatile.Read(ref waiting) <= most && outgoing.Writer.TryWrite(text)) return;
        Count(-text.Length);
        socket.Abort();
    }

    private void Count(int bytes)
    {
        Interlocked.Add(ref waiting, bytes);
        Interlocked.Add(ref everywhere, bytes);
    }

    /// <summary>Sends a list that may change often: at once, and then only its newest state after each rest.</summary>
    public void SendNewest(string list, Func<byte[]> text)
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
        Func<byte[]>? newest;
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
            await foreach (byte[] text in outgoing.Reader.ReadAllAsync(end))
            {
                Count(-text.Length);
                await socket.SendAsync(text, WebSocketMessageType.Text, true, end);
            }
        }
        catch (Exception e) when (e is WebSocketException or OperationCanceledException) { }
        outgoing.Writer.Complete();
        while (outgoing.Reader.TryRead(out byte[]? text)) Count(-text.Length);
    }

    private async Task<string?> Read(CancellationToken end)
    {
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
