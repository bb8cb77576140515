namespace Strovia.Game.server;

public partial class HLGetServerWalletInfo : Component
{
    /// <summary>The wallet has changed.</summary>
    public static Action serverUpdated = static () => { };
    /// <summary>Coins that are chosen to be spent, but not paid yet.</summary>
    public static int coinsUsePending;

    public static void btnCoins() => OpenShop();
    public static void btnGems() => OpenShop();

    private static void OpenShop()
    {
        Common.PlaySound("sfxClick1");
        if (Instantiate("uiPopupShop") == null) uiPopup.ShowPopupMini(Kit.Say("notYet"));
    }
}
