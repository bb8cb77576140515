namespace Strovia.Game.ui;

/// <summary>Marks a panel that lies over its screen and keeps the list of those now shown.</summary>
public sealed class isPopup : Component
{
    public static readonly List<Node> activePopups = [];
    public static bool _useCommonNavHolCtrlUI;

    /// <summary>Whether the menu keys may move about while this panel is shown.</summary>
    public bool useCommonNavHolCtrlUI;

    public static bool IsShowing() => activePopups.Count > 0;

    public override void OnStart() => _useCommonNavHolCtrlUI = useCommonNavHolCtrlUI;
    public override void OnEnable() => activePopups.Add(node);
    public override void OnDisable() => activePopups.Remove(node);
    public override void OnDestroy() => activePopups.Remove(node);
}
