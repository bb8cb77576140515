namespace Strovia.Game.ui;

/// <summary>Whoever closes the window is asked once where he would lose something. Closing it again closes it.</summary>
public static class Closing
{
    private static readonly uiPopup.PopUpDelegate close = static () => Services.Device.Quit();

    public static bool IsAllowed()
    {
        bool isAsked = uiPopup.isShowing() && uiPopup.btnYesCallback == close;
        if (isAsked || Roots.ToArray().Select(static root => root.Get<GameScreen>()?.OnClosing()).FirstOrDefault(static loss => loss != null) is not { } loss)
            return true;
        uiPopup.ShowPopupYesNo(Kit.Say("uiPopupExitGame/txtHeader"), loss, close, null, Kit.Say("uiPopupExitGame/btnYes"), Kit.Say("uiPopupExitGame/btnNo"),
            isDear: true);
        return false;
    }
}
