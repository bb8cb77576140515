using System.Net.WebSockets;
using System.Threading.Channels;
using Channel = System.Threading.Channels.Channel;

namespace Strovia.Server;

/// <summary>A WebSocket for text messages. Clients that read too slowly or say nothing are cut off; rate limits are in <see cref="Guests"/>.</summary>
internal sealed class TextLine(WebSocket socket, int longestText, TimeSpan patience, Guest? guest = null)
{
    /// <summary>Bytes waiting to be sent: more than opponents say while the place of a broken connection is kept.</summary>
    public const int MostWaiting = 4 << 20;
    private static readonly TimeSpan restBetweenLists = TimeSpan.FromSeconds(0.5), timeToRead = TimeSpan.FromSeconds(20);

    private readonly Channel<byte[]> outgoing = Channel.CreateUnbounded<byte[]>();
    /// <summary>Lists that were sent a moment ago, each with its newest state if it has changed since (throttling).</summary>
    private readonly Dictionary<string, Func<byte[]>?> resting = [];
    private readonly byte[] buffer = new byte[4096];
    private int waiting;
    private volatile bool isOver;

    /// <summary>The connection was cut off because the client read too slowly.</summary>
    public bool IsDrowned { get; private set; }

    /// <summary>Bytes that are charged for a message.</summary>
    public static int Weight(byte[] text) => text.Length + Guest.Text;

    public void Send(byte[] text)
    {
        Guest.Served?.Cause(Weight(text));                  // also for an answer: requests are short, and can be many
        Repeat(text);
    }

    /// <inheritdoc cref="Guest.Keep"/>
    public void Keep(int bytes) => guest?.Keep(bytes);

    /// <summary>Sends without charging anybody.</summary>
    public void Repeat(byte[] text)
    {
        if (Interlocked.Add(ref waiting, Weight(text)) <= MostWaiting && outgoing.Writer.TryWrite(text)) return;
        IsDrowned |= waiting > MostWaiting;
        socket.Abort();
    }

    /// <summary>
    /// Sends a list that may change often: at once, and then only its newest state after each rest. Whoever gets too many, on however many connections, waits
    /// longer.
    /// </summary>
    public void SendNewest(string list, Func<byte[]> text)
    {
        bool isTooMuch = guest?.HasTooManyLists == true;
        lock (resting)
        {
            bool rests = resting.ContainsKey(list);
            resting[list] = rests || isTooMuch ? text : null;
            if (rests) return;
        }
        if (!isTooMuch)
        {
            byte[] news = text();
            guest?.TakeList(news.Length);
            Repeat(news);
        }
        _ = Rest(list);
    }

    private async Task Rest(string list)
    {
        do await Task.Delay(restBetweenLists); while ((waiting > 0 || guest?.HasTooManyLists == true) && !isOver);
        lock (resting)                                      // as a whole: otherwise this list could replace a newer one
            if (resting.Remove(list, out Func<byte[]>? newest) && newest != null && !isOver) SendNewest(list, newest);
    }

    /// <summary>The server has ended the connection, so the client can't come back to its seat.</summary>
    public bool IsEnded { get; private set; }

    public void End()
    {
        IsEnded = isOver = true;
        socket.Abort();
    }

    /// <returns>Whether one side has closed the connection; false if it broke.</returns>
    public async Task<bool> Run(Func<string, ValueTask> receive, CancellationToken end)
    {
        using var stop = CancellationTokenSource.CreateLinkedTokenSource(end);
        Task sending;
        using (ExecutionContext.SuppressFlow()) sending = Task.Run(() => SendAll(stop.Token), default);       // the sender is charged, not this client
        try
        {
            stop.CancelAfter(patience);
            while (await Read(stop.Token) is { } text)
            {
                stop.CancelAfter(patience);
                await receive(text);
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
                ValueTask sent = socket.SendAsync(text.AsMemory(), WebSocketMessageType.Text, true, end);
                if (sent.IsCompleted) await sent;
                else await sent.AsTask().WaitAsync(timeToRead, end);
                Interlocked.Add(ref waiting, -Weight(text));
            }
        }
        catch (Exception e) when (e is WebSocketException or OperationCanceledException or TimeoutException) { socket.Abort(); }
        outgoing.Writer.Complete();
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
