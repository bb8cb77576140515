namespace Strovia.Server;

/// <summary>What an account owns, as every answer to a purchase carries it, and the exchange of one currency for another.</summary>
internal sealed class Wallets(Accounts accounts)
{
    private const int MaxPendingPrizes = 3;

    public JsonObject AnswerWithWallet(Transaction db, Account player, params IEnumerable<(string, JsonNode?)> extraFields) =>
        Answer.Ok([("wallet", ToJson(db, player)), .. extraFields]);

    public JsonObject ToJson(Transaction db, Account player) => new()
    {
        ["tokens"] = player.Tokens, ["tokens_updated_at"] = player.TokensRefilledAt, ["ads_remaining"] = GetRemainingAds(player),
        ["gems"] = player.Gems, ["coins"] = player.ReportedCoins, ["elo"] = player.Elo, ["WinDraft"] = player.WinDrafts,
        ["arcade_prizes_remaining"] = player.UnclaimedPrizes,
        ["skins"] = Answer.ToJsonArray(db.All<string>("SELECT name FROM skin WHERE uid = @Uid", player)),
        ["chars"] = Answer.ToJsonArray(GetFighters(db, player)),
        ["items"] = new JsonObject(db.All<(string Name, int Count)>("SELECT name, count FROM item WHERE uid = @Uid AND count > 0", player)
            .Select(i => KeyValuePair.Create(i.Name, (JsonNode?)i.Count))),
    };

    /// <summary>Those that the server has given; the first ones are in the player's own record.</summary>
    public static List<string> GetFighters(Transaction db, Account player) => db.All<string>("SELECT name FROM fighter WHERE uid = @Uid ORDER BY id", player);

    /// <summary>What the account screen shows of an account.</summary>
    public JsonObject Peek(Transaction db, Account asker, ApiCall call)
    {
        if (Accounts.Find(db, call.GetUid("uid")) is not { } player) return Answer.Refuse("account_not_found");
        return Answer.Ok(("uid", $"{player.Uid}"), ("wallet", new JsonObject { ["coins"] = player.CoinBalance, ["gems"] = player.Gems }),
            ("chars", Answer.ToJsonArray(PlayerRecords.GetFightersGivenElsewhere(PlayerRecords.Read(db, player)).Concat(GetFighters(db, player)).Distinct())));
    }

    private JsonObject SaveIfPaid(Transaction db, Account player, bool isPaid, string currency)
    {
        if (!isPaid) return Answer.Refuse(currency);
        player.Save(db);
        return AnswerWithWallet(db, player);
    }

    // ---- Exchange ----

    public JsonObject UseGems(Transaction db, Account player, ApiCall call) =>
        SaveIfPaid(db, player, call.GetNumber("gems") is > 0 and int gems && player.TryPayGems(gems), "gems");

    public JsonObject UseCoins(Transaction db, Account player, ApiCall call) =>
        SaveIfPaid(db, player, call.GetNumber("coins") is > 0 and int coins && player.TryPayCoins(coins), "coins");

    public JsonObject BuyCoins(Transaction db, Account player, ApiCall call) =>
        Exchange(db, player, call, Prices.CoinOffers, coins => player.ServerCoins += coins);
    public JsonObject BuyTokens(Transaction db, Account player, ApiCall call) =>
        Exchange(db, player, call, Prices.TokenOffers, tokens => player.Tokens += tokens);

    private JsonObject Exchange(Transaction db, Account player, ApiCall call, (int Gems, int Amount)[] offers, Action<int> addAmount)
    {
        (int gems, int amount) = Array.Find(offers, o => o.Gems == call.GetNumber("gems"));
        if (gems == 0) return Answer.Error("unknown_offer");
        bool isPaid = player.TryPayGems(gems);
        if (isPaid) addAmount(amount);
        return SaveIfPaid(db, player, isPaid, "gems");
    }

    // ---- Tokens ----

    private int GetRemainingAds(Account player) =>
        accounts.IsAvailableAgain(player.AdsDay) ? Prices.TokenAdvertsPerDay : Prices.TokenAdvertsPerDay - player.AdsSeen;

    /// <summary>Tokens for an advert, a few times a day.</summary>
    public JsonObject ClaimAdvertTokens(Transaction db, Account player, ApiCall call)
    {
        if (call["source"] != "ads" || call.GetNumber("tokens") != Prices.TokensPerAdvert) return Answer.Error("unknown_reward");
        int remainingAds = GetRemainingAds(player);
        if (remainingAds <= 0) return Answer.Refuse("adverts");
        (player.AdsDay, player.AdsSeen) = (accounts.IsAvailableAgain(player.AdsDay) ? accounts.Today : player.AdsDay,
            Prices.TokenAdvertsPerDay - remainingAds + 1);
        player.Tokens += Prices.TokensPerAdvert;
        return SaveIfPaid(db, player, true, "");
    }

    /// <summary>A paid run may bring one prize.</summary>
    public JsonObject StartRun(Transaction db, Account player, ApiCall call)
    {
        bool isPaid = player.TryPayTokens(Prices.ArcadeRunTokens);
        if (isPaid) (player.UnclaimedPrizes, player.Runs) = (Math.Min(player.UnclaimedPrizes + 1, MaxPendingPrizes), player.Runs + 1);
        return SaveIfPaid(db, player, isPaid, "tokens");
    }

    public JsonObject ContinueRun(Transaction db, Account player, ApiCall call) => SaveIfPaid(db, player, player.TryPayTokens(Prices.ContinueTokens), "tokens");
}
