namespace Strovia.Game.account;

/// <summary>Coins and gems at the upper right of a screen; both lead to the shop.</summary>
public static class Wallet
{
    public static void Build(Kit screen) => Build(screen, HLGetServerWalletInfo.btnCoins, HLGetServerWalletInfo.btnGems);

    /// <summary>Without a way to more of them the purses have no plus.</summary>
    public static void Build(Kit screen, Action? moreCoins, Action? moreGems)
    {
        Kit wallet = screen.Right.Top.Group("wallet", 938, 18, 318, 38);
        wallet.Node.Add(new HLGetServerWalletInfo
        {
            coins = wallet.Purse("coins", "coin", 938, 18, 164, "", moreCoins),
            gems = wallet.Purse("gems", "gem", 1110, 18, 146, "", moreGems),
        });
    }
}
