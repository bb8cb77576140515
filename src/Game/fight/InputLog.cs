namespace Strovia.Game.fight;

/// <summary>
/// All inputs of one fighter by game frame, in the order of their arrival. A re-simulated frame finds the same events, and reading them
/// allocates nothing.
/// </summary>
public sealed class InputLog
{
    /// <summary>Further events of a fighter in the same game frame are dropped.</summary>
    public const int MaxEventsPerFrame = 100;

    private readonly List<(int Frame, InputEvent Event)> events = new(1024);

    public void Clear() => events.Clear();

    /// <summary>False if the frame is full.</summary>
    public bool TryAdd(int frame, InputEvent inputEvent)
    {
        int firstIndex = FindFirstIndex(frame), endIndex = FindFirstIndex(frame + 1);
        if (endIndex - firstIndex >= MaxEventsPerFrame) return false;
        events.Insert(endIndex, (frame, inputEvent));
        return true;
    }

    public ReadOnlySpan<(int Frame, InputEvent Event)> GetEvents(int frame)
    {
        int firstIndex = FindFirstIndex(frame);
        return System.Runtime.InteropServices.CollectionsMarshal.AsSpan(events)[firstIndex..FindFirstIndex(frame + 1)];
    }

    /// <summary>Index of the first event at or after a game frame.</summary>
    private int FindFirstIndex(int frame)
    {
        int low = 0, high = events.Count;
        while (low < high)
        {
            int middle = (low + high) / 2;
            if (events[middle].Frame < frame) low = middle + 1;
            else high = middle;
        }
        return low;
    }
}
