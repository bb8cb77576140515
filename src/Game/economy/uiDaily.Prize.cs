using System.Text.Json.Nodes;

namespace Strovia.Game.economy;

/// <summary>What the server says about the daily prizes. It outlives the screen: the title reads it too.</summary>
public partial class uiDaily
{
    private const int Days = 7;

    /// <summary>Fighter of the day, at half price.</summary>
    public static string dailyCharID = "";
    public static int dailyGems, dailyCoins, nextGems, nextCoins;
    public static int premium_dailyGems, premium_dailyCoins, premium_nextGems, premium_nextCoins;
    /// <summary>Seconds until the next prize, and until another fighter is cheaper.</summary>
    public static int dailyNextClaim, dailyNextDiscountChar;
    /// <summary>Place of today in the cycle, 1 to 7.</summary>
    public static int _Day;
    /// <summary>Today's prize has been taken.</summary>
    public static bool hasClaimed;
    /// <summary>The screen was open since the program started.</summary>
    public static bool hasShown;
    /// <summary>Gems of each day of the cycle, on the free and on the premium track.</summary>
    public static readonly int[] reward_d = new int[Days + 1], reward_p = new int[Days + 1];
    /// <summary>Premium gems of earlier days that the next claim adds, and whether it has.</summary>
    public static int premium_retro_gems;
    public static bool premium_retro_applied;

    /// <summary>The server has told something since the program started.</summary>
    private static bool isKnown => !string.IsNullOrEmpty(dailyCharID);

    /// <summary>Takes over the server's document.</summary>
    public static void Read(JsonNode reply)
    {
        int Number(string key) => (int)reply[key];
        dailyNextDiscountChar = Number("time_to_next_discount_char");
        (dailyCoins, dailyGems) = (Number("today_coins"), Number("today_gems"));
        (nextCoins, nextGems) = (Number("next_day_coins"), Number("next_day_gems"));
        (premium_dailyCoins, premium_dailyGems) = (Number("premium_today_coins"), Number("premium_today_gems"));
        (premium_nextCoins, premium_nextGems) = (Number("premium_next_day_coins"), Number("premium_next_day_gems"));
        dailyCharID = (string)reply["charID"];
        dailyNextClaim = Number("next_claim");
        _Day = (Number("current_day") - 1) % Days + 1;
        hasClaimed = !(bool)reply["can_claim"];
        for (int day = 1; day <= Days; day++) (reward_d[day], reward_p[day]) = (Number("reward_d" + day), Number("reward_p" + day));
        premium_retro_gems = Number("premium_retro_gems");
        premium_retro_applied = (bool)reply["premium_retro_applied"];
    }

    private static void ReadClaim(JsonNode reply)
    {
        (dailyCoins, dailyGems) = ((int)reply["coins"], (int)reply["gems"]);
        dailyNextClaim = (int)reply["next_claim"];
        premium_retro_gems = (int)reply["premium_retro_gems"];
        premium_retro_applied = (bool)reply["premium_retro_applied"];
        hasClaimed = true;
    }
}
