namespace Strovia.Game.core;

/// <summary>The daily prizes of an account, as the server last sent them.</summary>
public sealed class DailyOffer
{
    public const int Days = 7;

    /// <summary>Fighter of the day, at half price.</summary>
    public string fighterOfTheDay = "";
    /// <summary>Prizes of today and of the next day, for everybody and for players with the premium track.</summary>
    public int gems, coins, nextGems, nextCoins, premiumGems, premiumCoins, premiumNextGems, premiumNextCoins;
    /// <summary>Premium gems of earlier days that the next claim adds, and whether they have been added.</summary>
    public int missedPremiumGems;
    public bool hasAddedMissedGems;
    /// <summary>Seconds until the next prize, and until the next fighter of the day.</summary>
    public int secondsToClaim, secondsToNextFighter;
    /// <summary>Unix time at which both were last counted down.</summary>
    public double countedDownAt;
    /// <summary>Place of today in the cycle, from 1.</summary>
    public int cycleDay;
    /// <summary>Today's prize has been taken.</summary>
    public bool hasClaimed;
    /// <summary>Gems of each day of the cycle, from 1, on both tracks.</summary>
    public readonly int[] freeCycleGems = new int[Days + 1], premiumCycleGems = new int[Days + 1];
}
