namespace Strovia.Tests.ui;

internal static class Navigation
{
    /// <summary>Walks from the first control in all directions, with real presses, until nothing new is found.</summary>
    public static void AssertAllReachable(FakeInput input, bool hasPad)
    {
        HashSet<Node> reachable = FindReachable(direction => { if (hasPad) input.PressAction(direction.ToUpperInvariant()); else input.PressKey(direction); });
        Assert.NotEmpty(reachable);
        string[] unreachable = [.. Selection.Controls.Where(s => s.IsUsable && !reachable.Contains(s.node)).Select(s => s.node.Path)];
        Assert.True(unreachable.Length == 0, "can't be reached: " + string.Join(", ", unreachable));
    }

    /// <param name="pressDirection">Presses what leads "Up", "Down", "Left" or "Right".</param>
    public static HashSet<Node> FindReachable(Action<string> pressDirection)
    {
        pressDirection("Down");
        if (Selection.Current is not { } firstControl) return [];
        HashSet<Node> found = [firstControl];
        Queue<Node> queue = new([firstControl]);
        while (queue.TryDequeue(out Node control))
            foreach (string direction in (string[])["Up", "Down", "Left", "Right"])
            {
                Selection.Current = control;
                pressDirection(direction);
                if (Selection.Current is { } neighbour && found.Add(neighbour)) queue.Enqueue(neighbour);
            }
        return found;
    }
}
