namespace Strovia.Engine;

/// <summary>
/// While its node is shown, only controls at or below it can be used. The selection goes back to where it was when the last one
/// is gone.
/// </summary>
public sealed class Modal : Component
{
    private static readonly List<Modal> shown = [];
    private Node? before;

    internal static Modal? Top => shown.Count > 0 ? shown[^1] : null;

    public static bool Admits(Node node)
    {
        if (shown.Count == 0) return true;
        Node top = shown[^1].node;
        for (Node? n = node; n != null; n = n.Parent)
            if (n == top) return true;
        return false;
    }

    public override void OnEnable()
    {
        before = Selection.Current;
        shown.Add(this);
        Selection.Current = null;
    }

    public override void OnDisable()
    {
        int at = shown.IndexOf(this);
        shown.RemoveAt(at);
        if (at < shown.Count) shown[at].before = before;        // the one above remembers a place in the panel that is gone
        else if (before is { ActiveInTree: true }) Selection.Current = before;
    }
}
