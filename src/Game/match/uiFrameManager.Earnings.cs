namespace Strovia.Game.match;

// What a fight brings the player.
public partial class uiFrameManager
{
    /// <summary>Puts what this fight earned into the account and saves, at every knock-out and in every kind of match.</summary>
    public static void earnCoopPVP()
    {
        if (OwnRecord is not { } mine) return;
        float xp = 0;
        if (Global.isPVP || Global.isCoop)
        {
            float earned = mine.xpEarn;
            Global.addCharXP(Global.getCharInfo(mine.name), earned);           // between players he fights with a record that ends with him
            mine.xpEarn = 0;
            xp = earned * 0.7f;
        }
        Global.addAcctXP(xp);
        if (!Global.isStory) BankCoins();
        Outside.Match.SaveRecord(true);
    }

    /// <summary>What the player's fighter has learned. On tour he may have fallen long before his friends won.</summary>
    private static CharInfo? OwnRecord
    {
        get
        {
            if (!Global.isCoop) return Player.GetMyPlayer() is { } me && Exists(me) ? me.info : null;
            int place = getPlrNo("p" + Global.GetPhotonPlrID());
            return place < 0 ? null : Global.getCharInfo(Entry(Global.teamListCoop[place])?.ID);
        }
    }

    /// <summary>Not in the story: its results name all coins of the fight, and pay them.</summary>
    private static void BankCoins()
    {
        int coins = (int)Global.coinsEarn;
        MultiScore.coinEarned += coins;
        Outside.Match.Log("earnCoop coinEarn=" + Global.coinsEarn);
        Global.addCoin(coins);
        Global.coinsEarn = 0;
    }
}
