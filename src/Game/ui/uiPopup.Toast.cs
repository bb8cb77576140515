using System.Collections;

namespace Strovia.Game.ui;

/// <summary>A toast: a short notice that disappears by itself.</summary>
public sealed partial class uiPopup
{
    private const int PraiseHoldOff = 200, Praises = 7;
    private const double ToastSeconds = 5;
    private static int toasts;
    /// <summary>Engine step until which the announcer doesn't praise again.</summary>
    private static int blockPraiseFrame;

    public static void ShowPopupMini(string body)
    {
        Log(body);
        if (body.StartsWith("Thanks", StringComparison.Ordinal)) Praise();
        else HoldPraise();
        Open("uiPopupMini", p =>
        {
            p.Active = false;                               // restarts the pop-up animation
            p.Active = true;
            p.SetText("panel/txtBody", body);
            p.Parent?.Get<uiPopup>()?.StartRoutine(HideLater(++toasts));
        }, null);
    }

    public static void Praise()
    {
        if (blockPraiseFrame < Common.frameCount) Common.PlaySound("announcerPraise" + Common.Rnd(Praises));
        HoldPraise();
    }

    private static void HoldPraise() => blockPraiseFrame = Common.frameCount + PraiseHoldOff;

    /// <summary>The notice, once the player can have seen it. Before that, keys are meant for what it covers.</summary>
    private static Node? Notice => Exists(root) && root.Find("uiPopupMini") is { ActiveInTree: true } notice && Modal.Admits(notice)
        && notice.Part<PopUp>() is { HasSprung: true } ? notice : null;

    /// <summary>A notice lies over this control, so no key reaches it.</summary>
    internal static bool IsUnderNotice(Node control) =>
        Notice is { } notice && !IsWithin(control, notice)
        && control.Get<Rect>() is { } place && notice.Part<Rect>("panel").Contains(place.Middle);

    /// <summary>
    /// Whether back presses this control. A notice that covers something is closed first; one that covers nothing needs no extra press.
    /// </summary>
    internal static bool HasBack(Node control) => Notice is not { } notice || IsWithin(control, notice)
        || !Selection.All.Any(static other => other.IsInteractable && IsUnderNotice(other.node));

    private static bool IsWithin(Node? node, Node whole)
    {
        while (node != null && node != whole) node = node.Parent;
        return node != null;
    }

    private static IEnumerator HideLater(int toast)
    {
        yield return Wait.RealSeconds(ToastSeconds);
        if (toast == toasts && Exists(root) && root.Find("uiPopupMini") is { Active: true }) BtnPopupMiniClose();
    }

    public static void BtnPopupMiniClose() => CloseMessage("uiPopupMini");
}
