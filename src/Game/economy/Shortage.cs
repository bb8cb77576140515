namespace Strovia.Game.economy;

/// <summary>Tells a player how much he lacks for something and where it comes from, and leads him there. The screen waits below.</summary>
public static class Shortage
{
    /// <param name="price">What he wanted to pay.</param>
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
        if (Exists(uiDaily.instance))                       // he is where they come from
        {
            uiPopup.ShowPopupOK(Kit.Say("Out of gems"), missing > 0 ? Kit.Say("uiPopupGems/txtMissing", missing) : Kit.Say("You need more gems."));
            goOn?.Invoke();
            return;
        }
        uiPopup.ShowPopupGems(Then(static () => uiFade.fadeAndLoad("uiDaily", null), goOn), Then(null, goOn), missing: missing);
    }

    /// <summary>The player has everybody whom this draft could bring as often as it counts.</summary>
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
