namespace Strovia.Game.ui;

/// <summary>The canvas that is made for popups goes when its last one is answered.</summary>
public sealed class uiPopupCanvas : Component
{
    public static bool canDestroyWhenNotShowing;

    /// <summary>A popup opens here with the next picture.</summary>
    internal bool isExpecting;

    public override void OnFrame()
    {
        if (!canDestroyWhenNotShowing || isExpecting) return;
        canDestroyWhenNotShowing = false;
        if (!uiPopup.HasOpen(node.Find(uiPopup.PathInCanvas))) DestroyNow(node);        // an answer may open the next one in this picture
    }
}
