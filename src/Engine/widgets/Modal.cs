namespace Strovia.Engine;

/// <summary>
/// While its node is shown and no other one lies over it, only controls at or below it can be used, and whatever lies over it, such as
/// a notice. Whoever is covered gets the selection back where it was, and hears of it by <see cref="Component.OnReturn"/>.
/// </summary>
public sealed class Modal : Component
{
    private static readonly List<Modal> shown = [];
    /// <summary>What was selected where there is no modal at all.</summary>
    private static Node? selectedBelow;

    /// <summary>Nobody has seen and understood anything faster than this. What he presses earlier was meant for what lay there before.</summary>
    public const double Reaction = .3;
    private static double seenAt = double.MinValue;
    /// <summary>The picture that shows it first is still being made.</summary>
    private static bool isUnseen;

    /// <summary>Fingers and keys steer something here, and nobody looks at them.</summary>
    public bool IsSteered;

    /// <summary>What lies on top now has only just come to light, and takes no press yet.</summary>
    public static bool IsNew => Top is not { IsSteered: true } && (isUnseen || World.RealSeconds - seenAt < Reaction);

    /// <summary>From the next picture on the player sees what lies on top.</summary>
    internal static void ComeToLight() => isUnseen = true;

    /// <summary>A picture has come into the window. Making it may have taken longer than any reaction.</summary>
    internal static void ShowNews(double now)
    {
        if (isUnseen) seenAt = now;
        isUnseen = false;
    }

    /// <summary>Time begins anew.</summary>
    internal static void Reset() => (seenAt, isUnseen) = (double.MinValue, false);

    private int order;
    private Node? selected, left;

    internal static Modal? Top => shown.Count > 0 ? shown[^1] : null;

    /// <summary>Nothing lies over this node that keeps its input.</summary>
    public static bool Admits(Node node)
    {
        if (shown.Count == 0) return true;
        Node top = shown[^1].node;
        for (Node? n = node; n != null; n = n.Parent)
            if (n == top) return true;
        return node.InParents<Canvas>()?.Order > shown[^1].order;
    }

    /// <summary>Something of another screen lies over the one that this node belongs to.</summary>
    public static bool IsCovered(Node node) => Top != null && Top.node.Root != node.Root;

    /// <summary>This very node has all keys, not something that lies over it or within it.</summary>
    public static bool IsTop(Node? node) => node != null && Top?.node == node;

    public override void OnEnable()
    {
        order = (node.InParents<Canvas>() ?? node.InChildren<Canvas>().FirstOrDefault())?.Order ?? 0;
        int at = shown.Count;
        while (at > 0 && shown[at - 1].order > order) at--;
        if (at == shown.Count)
        {
            ComeToLight();
            Remember(Selection.Current);
            Selection.Current = left;
        }
        shown.Insert(at, this);
    }

    public override void OnDisable()
    {
        bool wasTop = Top == this;
        shown.Remove(this);
        left = node.Parent == null ? wasTop ? Selection.Current : selected : null;      // a screen is shown again as it was, a question begins anew
        selected = null;
        if (!wasTop) return;
        ComeToLight();
        Selection.Current = (Top == null ? selectedBelow : Top.selected) is { ActiveInTree: true } before ? before : null;
        if (Top == null) return;
        foreach (Component c in Top.node.Components.ToArray())
            if (c.running) c.OnReturn();
    }

    private static void Remember(Node? current)
    {
        if (Top == null) selectedBelow = current;
        else Top.selected = current;
    }
}
