using System.Security.Cryptography;

namespace Strovia.Server;

/// <summary>Fighters, skins and items: what they cost, and who may have them.</summary>
internal sealed class Shop(Accounts accounts, Wallets wallets)
{
    /// <summary>Difficulties whose bosses bring drafts.</summary>
    private const int DraftDifficultyCount = 2;
    /// <summary>Bosses that a new account may report at once, and the shortest time from one to the next.</summary>
    private const int MaxFirstBosses = 3, MinBossSeconds = 60;
    private const string WinDraftPrefix = "winDraft";

    private static readonly List<string>[] fightersByStars = [.. Enumerable.Range(0, Prices.MaxStars + 1).Select(stars =>
    {
        List<string> fighters = [];
        Global.GetStarList(stars, fighters);
        return fighters;
    })];

    private JsonObject FinishPurchase(Transaction db, Account player, string fieldName, string boughtName)
    {
        player.Save(db);
        return wallets.AnswerWithWallet(db, player, (fieldName, boughtName));
    }

    // ---- Drafts ----

    public JsonObject BuyDraft(Transaction db, Account player, ApiCall call, FileBasedPrefsSaveFileModel record)
    {
        string kind = call["type"];
        IReadOnlyList<string> pool = DraftPools.GetPool(kind);
        if (pool.Count == 0) return Answer.Error("unknown_draft");
        ILookup<string, string> ownedFighters = PlayerRecords.GetFightersGivenElsewhere(record).Concat(Wallets.GetFighters(db, player)).ToLookup(f => f);
        string[] usefulFighters = [.. pool.Where(f => ownedFighters[f].Count() < Prices.MaxCopies)];
        bool isWon = kind.StartsWith(WinDraftPrefix, StringComparison.Ordinal);
        if (usefulFighters.Length == 0 && !isWon) return Answer.Refuse(Prices.DraftExhaustedReply);
        if (!TryPayDraft(db, player, kind)) return Answer.Refuse("draft");
        string drawnFighter = DrawFighter(ownedFighters, usefulFighters.Length > 0 ? usefulFighters : pool);
        GiveFighter(db, player, drawnFighter);
        return FinishPurchase(db, player, "draftCharID", drawnFighter);
    }

    private static bool TryPayDraft(Transaction db, Account player, string kind)
    {
        if (kind == "valueDraft") return player.TryPayCoins(Prices.DraftCoins);
        if (!kind.StartsWith(WinDraftPrefix, StringComparison.Ordinal)) return player.TryPayGems(Prices.DraftGems);
        int reachedStage = db.One<int>("SELECT COALESCE(MAX(stage), 0) FROM boss WHERE uid = @Uid", player) + Story.StagesPerFloor;
        if (player.WinDrafts <= 0 || Prices.WinDraftPoolStages[kind[^1] - '0'] > reachedStage) return false;
        player.WinDrafts--;
        return true;
    }

    /// <summary>If the player has the drawn fighter already, a second draw decides.</summary>
    private static string DrawFighter(ILookup<string, string> ownedFighters, IReadOnlyList<string> pool)
    {
        string drawnFighter = pool[RandomNumberGenerator.GetInt32(pool.Count)];
        return ownedFighters.Contains(drawnFighter) ? pool[RandomNumberGenerator.GetInt32(pool.Count)] : drawnFighter;
    }

    private static void GiveFighter(Transaction db, Account player, string fighter) =>
        db.Run("INSERT INTO fighter (uid, name) VALUES (@Uid, @fighter)", new { player.Uid, fighter });

    // ---- One's own choice ----

    /// <summary>Another fighter each day costs half.</summary>
    public string GetDealOfTheDay()
    {
        string[] allFighters = [.. fightersByStars.SelectMany(fighters => fighters)];
        return allFighters[accounts.Today * 31 % allFighters.Length];
    }

    /// <summary>Idempotent: a fighter that is bought again costs nothing, since the first answer may have been lost.</summary>
    public JsonObject BuyFighter(Transaction db, Account player, ApiCall call)
    {
        string fighter = call["char1"];
        int stars = Array.FindIndex(fightersByStars, fighters => fighters.Contains(fighter));
        if (stars < 0) return Answer.Error("unknown_fighter");
        if (Wallets.GetFighters(db, player).Contains(fighter)) return FinishPurchase(db, player, "draftCharID", fighter);
        int price = Prices.GetFighterPrice(stars, fighter == GetDealOfTheDay());
        if (int.TryParse(call["price"], out int expectedPrice) && expectedPrice < price)
        {
            JsonObject refusal = Answer.Refuse(Prices.PriceRaisedReply);
            refusal["price"] = price;
            return refusal;
        }
        if (!player.TryPayGems(price)) return Answer.Refuse("gems");
        GiveFighter(db, player, fighter);
        return FinishPurchase(db, player, "draftCharID", fighter);
    }

    public JsonObject BuySkin(Transaction db, Account player, ApiCall call)
    {
        string skin = call["skin"];
        string[] parts = skin.Split("_skin");
        bool exists = parts.Length == 2 && fightersByStars.Any(fighters => fighters.Contains(parts[0])) && int.TryParse(parts[1], out int number)
            && number >= 1 && number <= Global.GetMaxSkin(parts[0]) && parts[1] == number.ToString();
        if (!exists) return Answer.Error("unknown_skin");
        if (db.Run("INSERT OR IGNORE INTO skin (uid, name) VALUES (@Uid, @skin)", new { player.Uid, skin }) == 0) return wallets.AnswerWithWallet(db, player);
        if (player.TryPayGems(Global.GetSkinCost(skin))) return FinishPurchase(db, player, "skin", skin);
        db.Run("DELETE FROM skin WHERE uid = @Uid AND name = @skin", new { player.Uid, skin });
        return Answer.Refuse("gems");
    }

    // ---- Items ----

    /// <summary>The prize of an arcade run. The player may wish for a kind; how rare it is stays luck.</summary>
    public JsonObject ClaimPrize(Transaction db, Account player, ApiCall call)
    {
        if (player.UnclaimedPrizes <= 0) return Answer.Refuse("prize");
        player.UnclaimedPrizes--;
        Item.initItemsAll();
        Item drawnItem = Item.RollPrize(call.GetNumber("diff"), RandomNumberGenerator.GetInt32);
        string wishedKind = call["item"].Split('_')[0];
        string item = Item.listRarity[drawnItem.GetRarity()].Find(i => i.name == wishedKind)?.fullName ?? drawnItem.fullName;
        AddItem(db, player, item, 1);
        return FinishPurchase(db, player, "item", item);
    }

    private static void AddItem(Transaction db, Account player, string item, int count) => db.Run("""
        INSERT INTO item (uid, name, count) VALUES (@Uid, @item, @count) ON CONFLICT DO UPDATE SET count = count + @count
        """, new { player.Uid, item, count });

    public JsonObject MergeItems(Transaction db, Account player, ApiCall call)
    {
        string name = call["item"];
        int ownedCount = db.One<int>("SELECT count FROM item WHERE uid = @Uid AND name = @name", new { player.Uid, name });
        if (ownedCount < Item.CopiesPerMerge) return Answer.Refuse("copies");
        var item = new Item(name);
        if (item.GetRarity() >= Item.MaxMergeRarity) return Answer.Refuse("rarity");
        if (!player.TryPayCoins(Item.GetMergePrice(item.GetRarity()))) return Answer.Refuse("coins");
        AddItem(db, player, name, -Item.CopiesPerMerge);
        string betterItem = $"{item.name}_{item.mergeCount + 1}";
        AddItem(db, player, betterItem, 1);
        return FinishPurchase(db, player, "item", betterItem);
    }

    // ---- Bosses ----

    /// <summary>Also books bosses that were beaten offline and never reported, as far as the record goes.</summary>
    public JsonObject ReceiveBossReport(Transaction db, Account player, ApiCall call, FileBasedPrefsSaveFileModel record)
    {
        int modeID = call.GetNumber("modeID", -1), stage = call.GetNumber("stageID");
        if (modeID is < 0 or > 2 * Story.DifficultyCount || stage is < 1 or > Story.LastStage) return Answer.Error("unknown_stage");
        int gems = RewardBosses(db, player, accounts.Now, (modeID, Math.Min(stage, PlayerRecords.GetFurthestStage(record, modeID))));
        player.Save(db);
        return wallets.AnswerWithWallet(db, player, ("addedGems", gems));
    }

    /// <summary>Each new boss brings a gem, and every second one a draft. A new account can't have beaten many: the rest is booked later.</summary>
    /// <param name="reachedStages">The furthest stage in each mode, see Global.modeID.</param>
    /// <returns>Number of new bosses.</returns>
    public static int RewardBosses(Transaction db, Account player, long now, params IEnumerable<(int ModeID, int Stage)> reachedStages)
    {
        HashSet<(int, int)> knownBosses = [.. db.All<(int, int)>("SELECT mode, stage FROM boss WHERE uid = @Uid", player)];
        long maxNewBosses = MaxFirstBosses + (now - player.CreatedAt) / MinBossSeconds - knownBosses.Count;
        (int ModeID, int Boss)[] newBosses = [.. reachedStages
            .SelectMany(static reached => Enumerable.Range(1, Math.Clamp(reached.Stage, 0, Story.LastStage) / Story.StagesPerFloor)
                .Select(floor => (reached.ModeID, Boss: floor * Story.StagesPerFloor)))
            .Where(boss => !knownBosses.Contains(boss)).Take((int)Math.Clamp(maxNewBosses, 0, int.MaxValue))];
        foreach ((int modeID, int boss) in newBosses)
        {
            db.Run("INSERT INTO boss (uid, mode, stage) VALUES (@Uid, @mode, @boss)", new { player.Uid, mode = modeID, boss });
            if (modeID < DraftDifficultyCount && boss > Story.StagesPerDraft && boss % Story.StagesPerDraft == 0) player.WinDrafts++;
        }
        player.Gems += newBosses.Length;
        return newBosses.Length;
    }
}
