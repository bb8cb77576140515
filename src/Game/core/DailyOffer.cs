namespace Strovia.Game.core;

/// <summary>The prizes of one account's days, as the server last told them.</summary>
public sealed class DailyOffer
{
    public const int Days = 7;

    /// <summary>Fighter of the day, at half price.</summary>
    public string charID = "";
    /// <summary>Prizes of today and of the next day, for everybody and for who has the premium track.</summary>
    public int gems, coins, nextGems, nextCoins, premiumGems, premiumCoins, premiumNextGems, premiumNextCoins;
    /// <summary>Premium gems of earlier days that the next claim adds, and whether it has.</summary>
    public int premiumRetroGems;
    public bool isRetroApplied;
    /// <summary>Seconds until the next prize, and until another fighter is cheaper.</summary>
    public int nextClaim, nextDiscount;
    /// <summary>Unix time until which both have been counted down.</summary>
    public double countedAt;
    /// <summary>Place of today in the cycle, from 1.</summary>
    public int day;
    /// <summary>Today's prize has been taken.</summary>
    public bool hasClaimed;
    /// <summary>Gems of each day of the cycle, from 1, on both tracks.</summary>
    public readonly int[] free = new int[Days + 1], premium = new int[Days + 1];
}
