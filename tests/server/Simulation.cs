namespace Strovia.Tests.server;

/// <summary>
/// A discrete-event simulation on one thread: when nobody has anything left to do, the time jumps to the next timer. So waiting takes no time, and a busy
/// machine changes nothing.
/// </summary>
internal sealed class Simulation : TimeProvider
{
    private readonly Queue<Action> ready = [];
    private readonly PriorityQueue<Action, (long When, int Number)> timers = new();
    private long now;
    private int count;

    public override long TimestampFrequency => TimeSpan.TicksPerSecond;
    public override long GetTimestamp() => now;

    public double Seconds => (double)now / TimestampFrequency;

    public Task Delay(double seconds) => Task.Delay(TimeSpan.FromSeconds(seconds), this);

    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan due, TimeSpan period)
    {
        timers.Enqueue(() => callback(state), (now + due.Ticks, count++));
        return new FixedTimer();
    }

    /// <summary>Tasks that are still waiting at the end are dropped.</summary>
    public static void Run(Func<Simulation, Task> play)
    {
        var time = new Simulation();
        SynchronizationContext? before = SynchronizationContext.Current;
        SynchronizationContext.SetSynchronizationContext(new Loop(time.ready));
        try
        {
            Task all = play(time);
            while (!all.IsCompleted)
                if (time.ready.TryDequeue(out Action? next)) next();
                else if (time.timers.TryDequeue(out next, out var due))
                {
                    time.now = due.When;
                    next();
                }
                else Assert.Fail("Everybody waits for ever.");
            all.GetAwaiter().GetResult();
        }
        finally { SynchronizationContext.SetSynchronizationContext(before); }
    }

    private sealed class Loop(Queue<Action> ready) : SynchronizationContext
    {
        public override void Post(SendOrPostCallback callback, object? state) => ready.Enqueue(() => callback(state));
    }

    /// <summary>A timer that is never changed.</summary>
    private sealed class FixedTimer : ITimer
    {
        public bool Change(TimeSpan due, TimeSpan period) => false;
        public void Dispose() { }
        public ValueTask DisposeAsync() => default;
    }
}
