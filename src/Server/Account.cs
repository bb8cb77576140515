namespace Strovia.Server;

/// <summary>What the server knows of an account, and what it may spend.</summary>
public sealed class Account
{
    public long Uid { get; init; }
    public string Name { get; set; } = "";
    public byte[] PasswordHash { get; init; } = [];
    public long CreatedAt { get; init; }
    public bool IsCheater { get; set; }
    public int Gems { get; set; }
    /// <summary>The server's part of the balance: below zero when more was spent here than earned here.</summary>
    public int ServerCoins { get; set; }
    public int CoinsAdded { get; set; }
    public int CoinsUsed { get; set; }
    /// <summary>Coins that the player's record claims, but that can't have been earned yet; see <see cref="PlayerRecords"/>.</summary>
    public int DoubtedCoins { get; set; }
    public int Tokens { get; set; }
    public long TokensRefilledAt { get; set; }
    public int WinDrafts { get; set; }
    /// <summary>Arcade runs that were paid for and whose prize wasn't taken.</summary>
    public int UnclaimedPrizes { get; set; }
    /// <summary>All arcade runs that were ever paid for.</summary>
    public int Runs { get; set; }
    public long AdsDay { get; set; }
    public int AdsSeen { get; set; }
    public long LastDailyPrizeDay { get; set; }
    public int DailyPrizesClaimed { get; set; }
    public int Elo { get; set; }
    public int BestElo { get; set; }
    public int Wins { get; set; }
    public int Losses { get; set; }

    /// <summary>The server's part of the balance as the game gets it, without doubted coins.</summary>
    public int ReportedCoins => ServerCoins - DoubtedCoins;

    public bool IsRated => Wins + Losses > 0;

    /// <summary>What the game shows: coins of fights and upgrades are counted in the player's own record.</summary>
    public int CoinBalance => (int)Math.Clamp((long)ServerCoins + CoinsAdded - CoinsUsed, 0, int.MaxValue);

    public bool TryPayCoins(int price) => TryPay(price, CoinBalance, () => ServerCoins -= price);
    public bool TryPayGems(int price) => TryPay(price, Gems, () => Gems -= price);
    public bool TryPayTokens(int price) => TryPay(price, Tokens, () => Tokens -= price);

    private static bool TryPay(int price, int owned, Action deduct)
    {
        if (price < 0 || owned < price) return false;
        deduct();
        return true;
    }

    /// <summary>Tokens grow back one by one up to a maximum; bought ones may exceed it.</summary>
    public void RefillTokens(long now)
    {
        long newTokens = Math.Min((now - TokensRefilledAt) / Prices.SecondsPerToken, Prices.MaxTokens - Tokens);
        if (newTokens > 0) Tokens += (int)newTokens;
        TokensRefilledAt = Tokens >= Prices.MaxTokens ? now : TokensRefilledAt + Math.Max(0, newTokens) * Prices.SecondsPerToken;
    }

    public void Save(Transaction db) => db.Run("""
        UPDATE account SET name = @Name, flagged = @IsCheater, gems = @Gems, coins = @ServerCoins, coinsAdded = @CoinsAdded, coinsUsed = @CoinsUsed,
            coinsDoubted = @DoubtedCoins, tokens = @Tokens, tokensAt = @TokensRefilledAt, winDrafts = @WinDrafts, prizes = @UnclaimedPrizes, runs = @Runs,
            adsDay = @AdsDay, adsSeen = @AdsSeen, claimDay = @LastDailyPrizeDay, claims = @DailyPrizesClaimed, elo = @Elo, bestElo = @BestElo,
            wins = @Wins, losses = @Losses
        WHERE uid = @Uid
        """, this);
}
