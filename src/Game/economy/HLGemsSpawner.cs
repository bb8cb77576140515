namespace Strovia.Game.economy;

/// <summary>Gems fly from what brought them into the purse.</summary>
public sealed class HLGemsSpawner : FlyIn
{
    public string gemsPrefab = "flyingGem";
    public int numberOfGems = 20;

    public void SpawnGems(Node start)
    {
        Common.PlaySound("gemGain");
        StartRoutine(Burst(gemsPrefab, numberOfGems, start));
    }
}
