namespace Strovia.Game.ui;

/// <summary>A canvas created for popups. It is destroyed when the last one is answered.</summary>
public sealed class uiPopupCanvas : Component
{
    public static bool canDestroyWhenNotShowing;

    /// <summary>Kinds of popups that open here in the next frame.</summary>
    internal readonly List<string> pendingPopups = [];

    public override void OnFrame()
    {
        if (!canDestroyWhenNotShowing || pendingPopups.Count > 0) return;
        canDestroyWhenNotShowing = false;
        if (!uiPopup.HasOpenPopup(node.Find(uiPopup.PathInCanvas))) DestroyNow(node);    // an answer may have opened the next one in this frame
    }
}
