namespace Strovia.Tests.ui;

internal static class Navigation
{
    /// <summary>Walks from the first control in all directions, with real presses, until nothing new is found.</summary>
    public static void AssertReachesAll(FakeInput input, bool hasPad)
    {
        HashSet<Node> found = Reached(side => { if (hasPad) input.Pad(side.ToUpperInvariant()); else input.Key(side); });
        Assert.NotEmpty(found);
        string[] missed = [.. Selection.All.Where(s => s.IsInteractable && !found.Contains(s.node)).Select(s => s.node.Path)];
        Assert.True(missed.Length == 0, "can't be reached: " + string.Join(", ", missed));
    }

    /// <param name="press">Presses what leads "Up", "Down", "Left" or "Right".</param>
    public static HashSet<Node> Reached(Action<string> press)
    {
        press("Down");
        if (Selection.Current is not { } first) return [];
        HashSet<Node> found = [first];
        Queue<Node> queue = new([first]);
        while (queue.TryDequeue(out Node from))
            foreach (string side in (string[])["Up", "Down", "Left", "Right"])
            {
                Selection.Current = from;
                press(side);
                if (Selection.Current is { } to && found.Add(to)) queue.Enqueue(to);
            }
        return found;
    }
}
