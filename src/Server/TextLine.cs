using System.Diagnostics;
using System.Net.WebSockets;
using System.Text;
using System.Threading.Channels;

namespace Strovia.Server;

/// <summary>
/// A websocket that carries texts. Who doesn't read what he is sent, or says nothing for too long, is cut off. Who talks too much is heard
/// late, see <see cref="Guests"/>.
/// </summary>
internal sealed class TextLine(WebSocket socket, int longestText, TimeSpan patience, Guest owner)
{
    private const int MostTexts = 2000, FewTexts = 20;
    private static readonly TimeSpan restBetweenLists = TimeSpan.FromSeconds(0.5);

    private readonly Channel<byte[]> outgoing = Channel.CreateBounded<byte[]>(new BoundedChannelOptions(MostTexts));
    /// <summary>Lists that were sent a moment ago, each with its newest state if it has changed since.</summary>
    private readonly Dictionary<string, Func<byte[]>?> resting = [];
    private readonly byte[] buffer = new byte[4096];
    private volatile bool isOver;

    /// <summary>Texts wait to be sent.</summary>
    public bool IsSlow => outgoing.Reader.Count > FewTexts;

    /// <summary>Whoever has caused it pays.</summary>
    public void Send(byte[] text) => Send(text, Guest.Served);

    private void Send(byte[] text, Guest? payer)
    {
        payer?.Pay(Guest.Text + text.Length * Guest.Byte);
        if (owner.Hold(text.Length) && outgoing.Writer.TryWrite(text)) return;
        owner.Hold(-text.Length);
        socket.Abort();
    }

    /// <summary>
    /// Sends a list that may change often: at once, and then only its newest state after each rest. Whoever looks at it pays.
    /// </summary>
    public void SendNewest(string list, Func<byte[]> text)
    {
        lock (resting)
        {
            bool rests = resting.ContainsKey(list);
            resting[list] = rests ? text : null;
            if (rests) return;
        }
        Send(text(), owner);
        _ = Rest(list);
    }

    private async Task Rest(string list)
    {
        do await Task.Delay(restBetweenLists); while (owner.Rest > 0 && !isOver);
        Func<byte[]>? newest;
        lock (resting) resting.Remove(list, out newest);
        if (newest != null) SendNewest(list, newest);
    }

    /// <summary>Nobody comes back on it: it didn't break.</summary>
    public bool IsEnded { get; private set; }

    /// <summary>Ends the line for good.</summary>
    public void End()
    {
        IsEnded = isOver = true;
        socket.Abort();
    }

    /// <summary>Until the line ends.</summary>
    /// <returns>Whether one of both has ended it, and not a break.</returns>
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
                long begun = Stopwatch.GetTimestamp();
                receive(text);
                owner.PayTime(Stopwatch.GetElapsedTime(begun).TotalSeconds);
            }
            if (socket.State != WebSocketState.CloseReceived) return isOver;
            await socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, stop.Token);
            return true;
        }
        catch (Exception e) when (e is WebSocketException or OperationCanceledException)
        {
            return isOver;
        }
        finally
        {
            isOver = true;
            await stop.CancelAsync();
            await sending;
            socket.Dispose();
        }
    }

    private async Task SendAll(CancellationToken end)
    {
        try
        {
            await foreach (byte[] text in outgoing.Reader.ReadAllAsync(end))
            {
                owner.Hold(-text.Length);
                await socket.SendAsync(text, WebSocketMessageType.Text, true, end);
            }
        }
        catch (Exception e) when (e is WebSocketException or OperationCanceledException) { }
        outgoing.Writer.Complete();
        while (outgoing.Reader.TryRead(out byte[]? text)) owner.Hold(-text.Length);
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
