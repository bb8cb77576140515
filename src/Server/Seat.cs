namespace Strovia.Server;

/// <summary>A player's place in the room service. It survives short breaks, and missed messages are resent, see <see cref="LastingLine"/>.</summary>
internal sealed class Seat
{
    private readonly Lock gate = new();
    private readonly Queue<RoomMessage> kept = [];
    private readonly RoomRelay.Visitor visitor;
    private TextLine? line;
    private int confirmed, heard, lastTry;
    /// <summary>Bytes of messages that aren't confirmed. Above a limit the oldest are dropped, and the client can't come back.</summary>
    private int bytes;
    private long lastHeard = Stopwatch.GetTimestamp();
    private readonly bool isKept;
    private bool isOver, hasSaidGoodbye;

    /// <param name="isKept">The client can reconnect; older games can't.</param>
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
            if (line != from) return;                       // there is a newer connection already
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

    /// <summary>The client has reconnected. False if it has missed too much.</summary>
    /// <param name="count">How many messages have arrived at the client.</param>
    /// <param name="tried">Number of this attempt: one that was given up may come late. Older games send none.</param>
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

    /// <summary>A connection has ended. Unless the player said goodbye, the place in a room is kept for some seconds.</summary>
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

    /// <summary>Gives up the place, unless the player is connected.</summary>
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
