namespace Strovia.Server;

/// <summary>
/// Somebody's place in the room service. Whoever is in a room keeps it for some seconds when his line breaks, and is told what he has missed
/// when he comes back; see <see cref="LastingLine"/>.
/// </summary>
internal sealed class Seat
{
    private readonly Lock gate = new();
    private readonly Queue<RoomMessage> kept = [];
    private readonly RoomRelay.Visitor visitor;
    private TextLine? line;
    private int confirmed, heard, lastTry;
    /// <summary>Of what is kept for him. Who doesn't confirm what he hears can't come back.</summary>
    private int bytes;
    private long lastHeard = Stopwatch.GetTimestamp();
    private readonly bool isKept;
    private bool isOver, hasSaidGoodbye;

    /// <param name="isKept">He may come back; older games can't.</param>
    public Seat(TextLine line, bool isKept, Func<Action<RoomMessage>, RoomRelay.Visitor> enter) =>
        (this.line, this.isKept, visitor) = (line, isKept, enter(Send));

    public bool IsOver { get { lock (gate) return isOver; } }

    private void Send(RoomMessage message)
    {
        lock (gate)
        {
            if (message.Kind == "pong") message = new("pong") { Trips = message.Trips, Player = heard };
            if (isKept && !isOver && message.Counts())
            {
                kept.Enqueue(message);
                bytes += TextLine.Weight(message.WriteShared());
                if (line != null && bytes > TextLine.MostWaiting) Confirm(confirmed + 1);
                line?.Keep(bytes);
            }
            if (line != null) Pass(line, message);
        }
    }

    private static void Pass(TextLine line, RoomMessage message)
    {
        if (message.Kind == "lobby") line.SendNewest(message.Kind, message.WriteShared);
        else line.Send(message.WriteShared());
    }

    public void Receive(TextLine from, RoomMessage message)
    {
        lock (gate)
        {
            if (line != from) return;                       // he has a new one already
            lastHeard = Stopwatch.GetTimestamp();
            if (message.Kind == "ping") Confirm(message.Player);
            if (message.Counts() && !message.MayBeLost) heard++;
        }
        visitor.Receive(message);
    }

    private void Confirm(int count)
    {
        for (; confirmed < count && kept.Count > 0; confirmed++) bytes -= TextLine.Weight(kept.Dequeue().WriteShared());
        line?.Keep(bytes);
    }

    /// <summary>He is back on another line. False when he has missed too much.</summary>
    /// <param name="count">How many messages have arrived there.</param>
    /// <param name="tried">Which of his tries this is: one that he has given up may come late. Older games don't tell.</param>
    public bool ComeBack(TextLine fresh, int count, int? tried)
    {
        lock (gate)
        {
            if (isOver || hasSaidGoodbye || tried < lastTry || line is { IsEnded: true } || count < confirmed || count > confirmed + kept.Count) return false;
            (line, lastTry) = (fresh, tried ?? lastTry);
            Confirm(count);
            visitor.ComeBack();
            lastHeard = Stopwatch.GetTimestamp();
            Pass(fresh, new("back") { Player = heard });
            foreach (RoomMessage message in kept) fresh.Repeat(message.WriteShared());
            return true;
        }
    }

    /// <summary>A line has ended. Unless he said goodbye, his place in a room is kept until nothing was heard of him for too long.</summary>
    public async Task Leave(TextLine ended, bool isGoodbye, CancellationToken end)
    {
        lock (gate)
        {
            if (line != ended) return;
            line = null;
            hasSaidGoodbye = isGoodbye;
            if (!isGoodbye) visitor.LoseLine(ended.IsDrowned);
        }
        while (isKept && !isGoodbye && !end.IsCancellationRequested && visitor.IsInRoom
            && Stopwatch.GetElapsedTime(lastHeard).TotalSeconds < LastingLine.MostSeconds)
        {
            await Task.Delay(TimeSpan.FromSeconds(0.2));
            lock (gate)
                if (line != null || isOver) return;
                else if (bytes > TextLine.MostWaiting) break;
        }
        End();
    }

    /// <summary>Gives the place away unless he is there.</summary>
    public void End()
    {
        lock (gate)
        {
            if (line != null || isOver) return;
            isOver = true;
            Confirm(int.MaxValue);
        }
        visitor.Leave();
    }
}
