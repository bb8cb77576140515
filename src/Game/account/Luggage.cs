namespace Strovia.Game.account;

/// <summary>
/// What a player owns goes with him to his account on a friend's server and back home: levels, stages and coins, and the fighters and skins that
/// either of them has sold him. The rest stays where it is. Only what is saved counts, so it doesn't matter how the game ended there.
/// </summary>
internal static class Luggage
{
    private const string Ledger = ":arrival.ledger", Stage = ":arrival.stage", Back = ":arrival.back",
        Bought = ":bought", Paid = ":bought.coins";
    /// <summary>No visit makes anybody richer by more than this, whatever the friend's computer says.</summary>
    private const int MostBought = 50_000;

    /// <summary>Prizes that an account's own server still has for it, and what it wears of its items.</summary>
    private static readonly string[] claims =
        [HLServer.PendingPrizeClaimKey, HLServer.PrizeDifficultyKey, Saving.OwnChoices, Saving.OwnChoices + FileBasedPrefs.TimeSuffix];

    /// <summary>Goes along. A new account gets everything, and one that is known already what has come since.</summary>
    public static void Take(string home, string there)
    {
        Share(home, there, New(home, there), Own(home).skinList);
        Book(there, (long)CoinsOf(home) - CoinsOf(there));
        Arrive(there);
    }

    /// <summary>What he earns from here on goes along when he leaves, and bosses before the stage with which he has come aren't paid again.</summary>
    private static void Arrive(string there)
    {
        Services.Prefs.Set(there + Ledger, LedgerOf(there));
        for (int mode = 0; mode < Global.unlockedStageID.Length; mode++)
            Services.Prefs.Set($"{there}{Stage}{mode}", FileBasedPrefs.GetIntMax(there, $"{PlayerRecord.Stage}{mode}"));
    }

    /// <summary>Fighters whom only the first account has, and further copies of those whom both have.</summary>
    private static IEnumerable<string> New(string from, string to)
    {
        (PlayerRecord mine, PlayerRecord theirs) = (Own(from), Own(to));
        List<string> fighters = [.. mine.charList.Concat(mine.broughtChars).GroupBy(static f => f).SelectMany(static copies => copies.Take(Prices.MostCopies))];
        foreach (string known in (string[])[.. theirs.charList, .. theirs.broughtChars]) fighters.Remove(known);       // each copy takes away one
        return fighters;
    }

    /// <summary>The stage that was open when the player came to an account: elsewhere he was paid for the bosses before it.</summary>
    public static int StageAtArrival(string uid, int mode) => Services.Prefs.Int($"{uid}{Stage}{mode}");

    /// <summary>
    /// The player has bought something. Where he goes next he has paid for it too, at the price that his own game has shown: what a friend's server says
    /// that he has, or has spent, is only that server's word.
    /// </summary>
    /// <param name="coins">The price; below zero he has got some.</param>
    public static void Note(string uid, int coins, ServerReply reply)
    {
        foreach (string member in (string[])["draftCharID", "skin"])
            if (ServerAddress.IsVisit && reply.Text(member) is { Length: > 0 } sold) Services.Prefs.Set(uid + Bought, $"{Services.Prefs.Text(uid + Bought)}{sold},");
        Services.Prefs.Set(uid + Paid, Services.Prefs.Int(uid + Paid) + coins);
        Global.SavePlayerPrefs();
    }

    /// <summary>Comes home from a friend: what he has bought there himself is his.</summary>
    public static void Bring(string there, string home)
    {
        string[] bought = Services.Prefs.Text(there + Bought).Split(',');
        Bring(there, home, bought, bought);
        Services.Prefs.Delete(there + Bought);
    }

    /// <summary>Goes from one server that he has chosen for good to another, and what he owns at the first goes along.</summary>
    public static void Move(string from, string to, bool isHome)
    {
        Bring(from, to, New(from, to), Own(from).skinList);
        if (isHome) Services.Prefs.Set(to + Ledger, LedgerOf(to));
        else Arrive(to);
    }

    /// <summary>The player's own device has counted what he has earned, spent and paid since he came.</summary>
    private static void Bring(string there, string home, IEnumerable<string> fighters, IEnumerable<string> skins)
    {
        if (FileBasedPrefs.GetString(there, "uid") == "") return;                  // it was deleted
        Share(there, home, fighters, skins);
        Services.Prefs.Set(home + Back, 1);
        if (Services.Prefs.Has(there + Ledger))
            Book(home, LedgerOf(there) - Services.Prefs.Int(there + Ledger) - Math.Max(Services.Prefs.Int(there + Paid), -MostBought));
        Services.Prefs.Delete(there + Paid);
    }

    /// <summary>The player has come home since the last time that somebody asked.</summary>
    public static bool HasCome(string home)
    {
        bool hasCome = Services.Prefs.Has(home + Back);
        if (hasCome) Services.Prefs.Delete(home + Back);
        return hasCome;
    }

    // ---- Coins ----

    private static int LedgerOf(string uid) => FileBasedPrefs.GetIntMax(uid, PlayerRecord.CoinsAdded) - FileBasedPrefs.GetIntMax(uid, PlayerRecord.CoinsUsed);
    private static int CoinsOf(string uid) => Services.Prefs.Int(uid + ":offline_wallet.coins") + LedgerOf(uid);

    /// <summary>Both columns only ever grow, since the greater number counts as the newer.</summary>
    private static void Book(string uid, long coins)
    {
        string column = coins < 0 ? PlayerRecord.CoinsUsed : PlayerRecord.CoinsAdded;
        FileBasedPrefs.SetIntMax(uid, column, (int)Math.Min(FileBasedPrefs.GetIntMax(uid, column) + Math.Abs(coins), int.MaxValue));
        FileBasedPrefs.Save(uid);
    }

    // ---- The record, fighters and skins ----

    private static PlayerRecord Own(string uid)
    {
        var record = new PlayerRecord();
        record.Keep(Saving.ShelfOf(uid, Errand.Load, onlyOwn: true));
        return record;
    }

    /// <summary>All but what is bound to an account becomes the best of both.</summary>
    private static void Share(string from, string to, IEnumerable<string> fighters, IEnumerable<string> skins)
    {
        const string Renamed = PlayerRecord.Name + FileBasedPrefs.TimeSuffix;
        PlayerRecord own = Own(to);
        own.broughtChars.AddRange(fighters.Where(Global.IsFighter));
        own.broughtSkins = [.. own.broughtSkins.Union(skins.Where(Global.IsSkin))];
        if (string.CompareOrdinal(FileBasedPrefs.GetString(from, Renamed), FileBasedPrefs.GetString(to, Renamed)) > 0)
            own.playerName = FileBasedPrefs.GetString(from, PlayerRecord.Name);
        string[] waiting = [.. claims.Select(key => FileBasedPrefs.GetString(to, key))];
        int install = FileBasedPrefs.GetIntMax(to, Saving.Install);
        FileBasedPrefs.Merge(from, to);
        own.Keep(Saving.ShelfOf(to, Errand.Save, onlyOwn: true));
        for (int i = 0; i < claims.Length; i++) FileBasedPrefs.SetString(to, claims[i], waiting[i]);
        FileBasedPrefs.SetIntMax(to, Saving.Install, install);
        FileBasedPrefs.SetString(to, "uid", HLAuth.Number(to));
        FileBasedPrefs.Save(to);
    }
}
