namespace Strovia.Game.ui;

/// <summary>What screens do with their nodes all the time.</summary>
public static class NodeTools
{
    /// <summary>The node at a path below, which the screen is built with.</summary>
    public static Node Part(this Node node, string path) =>
        node.Find(path) ?? throw new InvalidOperationException($"{node.Path} has no {path}");

    /// <summary>What the node carries, or the one at a path below.</summary>
    public static T Part<T>(this Node node, string path = "") where T : class =>
        node.Part(path).Get<T>() ?? throw new InvalidOperationException($"{node.Path}/{path} has no {typeof(T).Name}");

    public static void Show(this Node node, bool isOn) => node.Active = isOn;

    /// <summary>Shows the child of this name and hides its siblings; without one all are hidden.</summary>
    public static void ShowOnly(this Node node, string child)
    {
        foreach (Node n in node.Children) n.Active = n.Name == child;
    }

    /// <summary>Writes a text at a path below the node; a missing one is skipped.</summary>
    public static void SetText(this Node node, string path, string? text)
    {
        if (node.Find(path)?.Get<Text>() is { } found) found.Value = text ?? "";
    }
}
