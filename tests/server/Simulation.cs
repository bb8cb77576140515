namespace Strovia.Tests.server;

/// <summary>
/// A discrete-event simulation on one thread: when nobody has anything left to do, the time jumps to the next timer. So waiting takes no time, and a busy
/// machine changes nothing.
/// </summary>
internal sealed class Simulation : TimeProvider
{
    private readonly Queue<Action> readyActions = [];
    private readonly PriorityQueue<Action, (long When, int Number)> timers = new();
    private long nowTicks;
    private int timerCount;

    public override long TimestampFrequency => TimeSpan.TicksPerSecond;
    public override long GetTimestamp() => nowTicks;

    public double ElapsedSeconds => (double)nowTicks / TimestampFrequency;

    public Task Delay(double seconds) => Task.Delay(TimeSpan.FromSeconds(seconds), this);

    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
    {
        timers.Enqueue(() => callback(state), (nowTicks + dueTime.Ticks, timerCount++));
        return new FixedTimer();
    }

    /// <summary>Tasks that are still waiting at the end are dropped.</summary>
    public static void Run(Func<Simulation, Task> simulate)
    {
        var simulation = new Simulation();
        SynchronizationContext? originalContext = SynchronizationContext.Current;
        SynchronizationContext.SetSynchronizationContext(new QueueContext(simulation.readyActions));
        try
        {
            Task task = simulate(simulation);
            while (!task.IsCompleted)
                if (simulation.readyActions.TryDequeue(out Action? action)) action();
                else if (simulation.timers.TryDequeue(out action, out var due))
                {
                    simulation.nowTicks = due.When;
                    action();
                }
                else Assert.Fail("Everybody waits for ever.");
            task.GetAwaiter().GetResult();
        }
        finally { SynchronizationContext.SetSynchronizationContext(originalContext); }
    }

    private sealed class QueueContext(Queue<Action> readyActions) : SynchronizationContext
    {
        public override void Post(SendOrPostCallback callback, object? state) => readyActions.Enqueue(() => callback(state));
    }

    /// <summary>A timer that is never changed.</summary>
    private sealed class FixedTimer : ITimer
    {
        public bool Change(TimeSpan dueTime, TimeSpan period) => false;
        public void Dispose() { }
        public ValueTask DisposeAsync() => default;
    }
}
