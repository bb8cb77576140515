namespace Strovia.Game.account;

/// <summary>Adds and deducts coins, and reports both to analytics.</summary>
public static class Coins
{
    extension(Global)
    {
        public static void addCoin(int val)
        {
            Global.coinsAdded += val;
            if (val != 0) Global.LogAnalytics($"addCoin {val}");
        }

        public static void deductCoin(int val)
        {
            val = Math.Abs(val);
            Global.coinsUsed += val;
            Global.LogAnalytics($"deductCoin {val}");
        }
    }
}
