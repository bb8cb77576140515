namespace Strovia.Game.economy;

/// <summary>Coins fly from what was bought into the purse.</summary>
public sealed class HLCoinSpawner : FlyIn
{
    public string coinPrefab = "flyingCoin";
    /// <summary>The offers: an advert, one gem, ten gems.</summary>
    public required Node spawner250, spawner500, spawner5500;
    public int numberOfCoins = 20;

    public void SpawnCoins(Node start)
    {
        Common.PlaySound("coinCount");
        StartRoutine(Burst(coinPrefab, numberOfCoins, start));
    }
}
