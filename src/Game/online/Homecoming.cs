using System.Text.Json.Nodes;

namespace Strovia.Game.online;

/// <summary>
/// Older games took what somebody owns along to the servers of his friends. What still lies there in a save comes home once, also when the game was
/// killed during a visit. Nothing else needs this: it can go when nobody has such a save any more.
/// </summary>
public static class Homecoming
{
    private const string Friends = "friends", Ledger = ":arrival.ledger", Paid = ":bought.coins";
    private static readonly string visits = HLAuth.GAMEID + "visits";
    /// <summary>No visit made anybody richer by more than this, whatever the friend's computer said.</summary>
    private const int MostBought = 50_000;

    /// <summary>Before anybody signs in, since the credentials may still be those of a visit.</summary>
    public static void Begin()
    {
        IPrefs prefs = Services.Prefs;
        JsonArray old = JsonNode.Parse(Secrets.Read(visits, "[]")) as JsonArray ?? [];
        string there = prefs.Text(ServerAddress.Last) == Friends ? HLAuth.uid() : "";
        if (there != "")
        {
            string own = "@" + ServerAddress.Own, home = prefs.Text(HLAuth.KEY_UID + own);
            old.Insert(0, new JsonObject { ["home"] = home != "" ? home : there, ["accounts"] = HLAuth.getProfiles() });
            foreach (string key in HLAuth.credentials)
            {
                if (home != "" || key != HLAuth.KEY_UID) prefs.Set(key, prefs.Text(key + own));       // without an account at home he gets one, with what he has
                prefs.Delete(key + own);
            }
            prefs.Set(ServerAddress.Last, ServerAddress.Own);
        }
        for (int i = old.Count - 1; i >= 0; i--)                // the newest is the first
        {
            if (old[i].In("accounts") is not JsonArray { Count: > 0 } accounts || accounts[0] is not JsonObject friend || $"{old[i].In("home")}" is not { Length: > 0 } home) continue;
            Bring(HLAuth.Id(friend), home, isAway: HLAuth.Id(friend) == there);
            Visit.Keep(home, HLAuth.Number(HLAuth.Id(friend)), HLAuth.PasswordOf(friend));
        }
        prefs.Delete(visits);
        string uid = HLAuth.uid();                              // on a server that was chosen for good, what he paid there was noted apart
        if (prefs.Has(uid + Ledger)) Luggage.Arrive(uid, Luggage.CoinsOf(uid) - Luggage.LedgerOf(uid) + prefs.Int(uid + Ledger) + prefs.Int(uid + Paid));
        prefs.Delete(uid + Ledger);
        Global.SavePlayerPrefs();
    }

    private static void Bring(string there, string home, bool isAway)
    {
        if (there == home || HLAuth.haveAccount(there) || FileBasedPrefs.GetString(there, "uid") == "") return;
        int known = Luggage.Own(home).broughtChars.Count;
        Luggage.Share(there, home);
        if (isAway && Services.Prefs.Has(there + Ledger))
        {
            // He came with as many coins as he has at home. His own device has counted what he earned; the rest is what that server says that he paid.
            long counted = Luggage.LedgerOf(there) - Services.Prefs.Int(there + Ledger), gained = Luggage.CoinsOf(there) - Luggage.CoinsOf(home);
            int sold = Luggage.Own(home).broughtChars.Count - known;
            Luggage.Book(home, counted + Math.Clamp(gained - counted, -Prices.DraftCoins * sold, MostBought));
        }
        foreach (string claim in (string[])[HLServer.PendingPrizeClaimKey, HLServer.PrizeDifficultyKey])        // prizes that he hasn't fetched
            FileBasedPrefs.SetString(home, claim, $"{FileBasedPrefs.GetString(home, claim)},{FileBasedPrefs.GetString(there, claim)}".Trim(','));
        var run = new LadderRun();
        run.Keep(new Shelf(there + ":arcade", Errand.Load));
        if (run.stageID > 0 && Services.Prefs.Int(home + ":arcadeStageID") == 0) run.Keep(new Shelf(home + ":arcade", Errand.Save));
        FileBasedPrefs.Save(home);
        Global.DeleteRecord(there, isForGood: true);
    }
}
