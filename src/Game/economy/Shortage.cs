namespace Strovia.Game.economy;

/// <summary>Tells the player how many coins or gems are missing, and offers to open the screen where there are more.</summary>
public static class Shortage
{
    /// <param name="price">The price that the player can't pay.</param>
    /// <param name="goOn">Runs after either answer.</param>
    public static void OfCoins(int price, Action? goOn = null)
    {
        Tell("Not enough coins");
        uiPopup.ShowPopupCoins(Then(HLGetServerWalletInfo.btnCoins, goOn), Then(null, goOn), missing: price - Global.coins);
    }

    /// <param name="price">0 when only the server knows how many are missing.</param>
    public static void OfGems(int price = 0, Action? goOn = null)
    {
        Tell("Not enough gems");
        int missing = price - Global.gems;
        if (Exists(uiDaily.instance))                       // gems come from this very screen
        {
            uiPopup.ShowPopupOK(Kit.Say("Out of gems"), missing > 0 ? Kit.Say("uiPopupGems/txtMissing", missing) : Kit.Say("You need more gems."));
            goOn?.Invoke();
            return;
        }
        uiPopup.ShowPopupGems(Then(static () => uiFade.fadeAndLoad("uiDaily", null), goOn), Then(null, goOn), missing: missing);
    }

    /// <summary>The player has as many copies of every fighter in this draft as count.</summary>
    public static void OfFighters()
    {
        Tell("Nobody left to draw");
        uiPopup.ShowPopupOK(Kit.Say("uiTeamPreDraft/txtHeader"), Kit.Say("uiTeamPreDraft/txtComplete"));
    }

    private static void Tell(string line)
    {
        Services.Log.Line(line);
        Common.PlaySound("sfxError1");
    }

    private static uiPopup.PopUpDelegate Then(Action? first, Action? next) => () =>
    {
        first?.Invoke();
        next?.Invoke();
    };
}
