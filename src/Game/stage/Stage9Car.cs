namespace Strovia.Game.stage;

/// <summary>A roof that springs when a fighter lands on it.</summary>
public sealed class Stage9Car : TriggerZone
{
    private int standingCount;

    public override void OnStep()
    {
        int oldCount = standingCount;
        standingCount = 0;
        bool hasLanded = false;
        foreach (GameObj fighter in GameObj.fighterList)
        {
            if (!Contains(fighter)) continue;
            standingCount++;
            hasLanded |= fighter.vel.y <= 0;
        }
        if (standingCount > oldCount && hasLanded) Get<Wobble>().Play();
    }
}
