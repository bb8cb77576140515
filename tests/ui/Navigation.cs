namespace Strovia.Tests.ui;

internal static class Navigation
{
    /// <summary>Walks from the first control in all directions, with real presses, until nothing new is found.</summary>
    public static void AssertReachesAll(FakeInput input, bool hasPad)
    {
        if (hasPad) input.Pad("DOWN"); else input.Key("Down");
        Node first = Selection.Current;
        Assert.NotNull(first);
        HashSet<Node> found = [first];
        Queue<Node> open = new([first]);
        while (open.TryDequeue(out Node from))
            foreach (string side in (string[])["Up", "Down", "Left", "Right"])
            {
                Selection.Current = from;
                if (hasPad) input.Pad(side.ToUpperInvariant()); else input.Key(side);
                if (Selection.Current is { } to && found.Add(to)) open.Enqueue(to);
            }
        string[] missed = [.. Selection.All.Where(s => s.IsInteractable && !found.Contains(s.node)).Select(s => s.node.Path)];
        Assert.True(missed.Length == 0, "can't be reached: " + string.Join(", ", missed));
    }
}
