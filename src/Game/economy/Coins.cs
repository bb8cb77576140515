namespace Strovia.Game.economy;

/// <summary>Coins that are gained and spent, and counted by the makers.</summary>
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
