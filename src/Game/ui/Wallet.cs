using System.Globalization;

namespace Strovia.Game.ui;

/// <summary>Coins and gems at the upper right of a screen; both lead to the shop.</summary>
public sealed class Wallet : Component
{
    private int shownCoins = -1, shownGems = -1;

    public static void Build(Kit screen) => Build(screen, HLGetServerWalletInfo.btnCoins, HLGetServerWalletInfo.btnGems);

    /// <summary>Without a way to more of them the purses have no plus.</summary>
    public static void Build(Kit screen, Action moreCoins, Action moreGems)
    {
        Kit wallet = screen.Right.Top.Group("wallet", 966, 18, 290, 38);
        wallet.Node.Add<Wallet>();
        wallet.Purse("coins", "coin", 966, 18, 164, "", moreCoins);
        wallet.Purse("gems", "gem", 1138, 18, 118, "", moreGems);
    }

    public override void OnFrame()
    {
        int coins = Global.coins - HLGetServerWalletInfo.coinsUsePending, gems = Global.gems + Global.gems_fake;
        if ((coins, gems) == (shownCoins, shownGems)) return;
        (shownCoins, shownGems) = (coins, gems);
        node.SetText("coins/txt", coins.ToString("N0", CultureInfo.InvariantCulture));
        node.SetText("gems/txt", gems.ToString("N0", CultureInfo.InvariantCulture));
    }
}
