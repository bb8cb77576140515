namespace Strovia.Game.ui;

/// <summary>The canvas that is made for popups goes when its last one is answered.</summary>
public sealed class uiPopupCanvas : Component
{
    public static bool canDestroyWhenNotShowing;

    /// <summary>Kinds of popups that open here with the next picture.</summary>
    internal readonly List<string> expected = [];

    public override void OnFrame()
    {
        if (!canDestroyWhenNotShowing || expected.Count > 0) return;
        canDestroyWhenNotShowing = false;
        if (!uiPopup.HasOpen(node.Find(uiPopup.PathInCanvas))) DestroyNow(node);        // an answer may open the next one in this picture
    }
}
