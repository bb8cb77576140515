using System.Text.Json;
using System.Text.Json.Nodes;

namespace Strovia.Game.economy;

/// <summary>The daily prizes as the server last sent them. The title reads them too.</summary>
public partial class uiDaily
{
    private const int Days = DailyOffer.Days;

    private static DailyOffer Told => Global.My.daily;

    public static ref string dailyCharID => ref Told.charID;
    public static ref int dailyGems => ref Told.gems;
    public static ref int dailyCoins => ref Told.coins;
    public static ref int nextGems => ref Told.nextGems;
    public static ref int nextCoins => ref Told.nextCoins;
    public static ref int premium_dailyGems => ref Told.premiumGems;
    public static ref int premium_dailyCoins => ref Told.premiumCoins;
    public static ref int premium_nextGems => ref Told.premiumNextGems;
    public static ref int premium_nextCoins => ref Told.premiumNextCoins;
    public static ref int premium_retro_gems => ref Told.premiumRetroGems;
    public static ref bool premium_retro_applied => ref Told.isRetroApplied;
    public static ref int dailyNextClaim => ref Told.nextClaim;
    public static ref int dailyNextDiscountChar => ref Told.nextDiscount;
    public static ref int _Day => ref Told.day;
    public static ref bool hasClaimed => ref Told.hasClaimed;
    public static int[] reward_d => Told.free;
    public static int[] reward_p => Told.premium;

    /// <summary>The screen was open since the program started.</summary>
    public static bool hasShown;

    /// <summary>Wall clock time in seconds, which also counts while the computer sleeps.</summary>
    private static double Clock => (Services.Device.UtcNow - DateTime.UnixEpoch).TotalSeconds;

    /// <summary>The server has answered since this account signed in.</summary>
    private static bool isKnown => !string.IsNullOrEmpty(dailyCharID);

    /// <summary>A number or boolean that every answer must have.</summary>
    private static T Member<T>(JsonNode reply, string name) where T : struct =>
        reply[name] is { } value ? value.GetValue<T>() : throw new JsonException(name + " is missing");

    /// <summary>Takes over the server's answer.</summary>
    public static void Read(JsonNode reply)
    {
        int Number(string key) => Member<int>(reply, key);
        Told.countedAt = Clock;
        dailyNextDiscountChar = Number("time_to_next_discount_char");
        (dailyCoins, dailyGems) = (Number("today_coins"), Number("today_gems"));
        (nextCoins, nextGems) = (Number("next_day_coins"), Number("next_day_gems"));
        (premium_dailyCoins, premium_dailyGems) = (Number("premium_today_coins"), Number("premium_today_gems"));
        (premium_nextCoins, premium_nextGems) = (Number("premium_next_day_coins"), Number("premium_next_day_gems"));
        dailyCharID = (string?)reply["charID"] ?? "";
        dailyNextClaim = Number("next_claim");
        _Day = (Number("current_day") - 1) % Days + 1;
        hasClaimed = !Member<bool>(reply, "can_claim");
        for (int day = 1; day <= Days; day++) (reward_d[day], reward_p[day]) = (Number("reward_d" + day), Number("reward_p" + day));
        premium_retro_gems = Number("premium_retro_gems");
        premium_retro_applied = Member<bool>(reply, "premium_retro_applied");
    }

    private static void ReadClaim(JsonNode reply)
    {
        (dailyCoins, dailyGems) = (Member<int>(reply, "coins"), Member<int>(reply, "gems"));
        dailyNextClaim = Member<int>(reply, "next_claim");
        premium_retro_gems = Member<int>(reply, "premium_retro_gems");
        premium_retro_applied = Member<bool>(reply, "premium_retro_applied");
        hasClaimed = true;
    }
}
