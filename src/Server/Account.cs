namespace Strovia.Server;

/// <summary>What the server knows of an account, and what it may spend.</summary>
public sealed class Account
{
    public long Uid { get; init; }
    public string Name { get; set; } = "";
    public byte[] Password { get; init; } = [];
    public long Made { get; init; }
    public bool Flagged { get; set; }
    public int Gems { get; set; }
    /// <summary>The server's part of the balance: below zero when more was spent here than earned here.</summary>
    public int Coins { get; set; }
    public int CoinsAdded { get; set; }
    public int CoinsUsed { get; set; }
    /// <summary>Coins that the player's record claims, but that can't have been earned yet; see <see cref="PlayerRecords"/>.</summary>
    public int CoinsDoubted { get; set; }
    public int Tokens { get; set; }
    public long TokensAt { get; set; }
    public int WinDrafts { get; set; }
    /// <summary>Arcade runs that were paid for and whose prize wasn't taken.</summary>
    public int Prizes { get; set; }
    /// <summary>All arcade runs that were ever paid for.</summary>
    public int Runs { get; set; }
    public long AdsDay { get; set; }
    public int AdsSeen { get; set; }
    public long ClaimDay { get; set; }
    public int Claims { get; set; }
    public int Elo { get; set; }
    public int BestElo { get; set; }
    public int Wins { get; set; }
    public int Losses { get; set; }

    /// <summary>The server's part of the balance as the game gets it, without doubted coins.</summary>
    public int ReportedCoins => Coins - CoinsDoubted;

    public bool IsRated => Wins + Losses > 0;

    /// <summary>What the game shows: coins of fights and upgrades are counted in the player's own record.</summary>
    public int CoinBalance => (int)Math.Clamp((long)Coins + CoinsAdded - CoinsUsed, 0, int.MaxValue);

    public bool TryPayCoins(int price) => TryPay(price, CoinBalance, () => Coins -= price);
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
        long newTokens = Math.Min((now - TokensAt) / Prices.SecondsPerToken, Prices.MaxTokens - Tokens);
        if (newTokens > 0) Tokens += (int)newTokens;
        TokensAt = Tokens >= Prices.MaxTokens ? now : TokensAt + Math.Max(0, newTokens) * Prices.SecondsPerToken;
    }

    public void Save(Transaction db) => db.Run("""
        UPDATE account SET name = @Name, flagged = @Flagged, gems = @Gems, coins = @Coins, coinsAdded = @CoinsAdded, coinsUsed = @CoinsUsed,
            coinsDoubted = @CoinsDoubted, tokens = @Tokens, tokensAt = @TokensAt, winDrafts = @WinDrafts, prizes = @Prizes, runs = @Runs,
            adsDay = @AdsDay, adsSeen = @AdsSeen, claimDay = @ClaimDay, claims = @Claims, elo = @Elo, bestElo = @BestElo,
            wins = @Wins, losses = @Losses
        WHERE uid = @Uid
        """, this);
}
