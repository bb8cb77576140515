namespace Strovia.Game.stage;

/// <summary>A roof that springs when a fighter lands on it.</summary>
public sealed class Stage9Car : TriggerZone
{
    private int standing;

    public override void OnStep()
    {
        int before = standing;
        standing = 0;
        bool hasLanded = false;
        foreach (GameObj f in GameObj.fighterList)
        {
            if (!Contains(f)) continue;
            standing++;
            hasLanded |= f.vel.y <= 0;
        }
        if (standing > before && hasLanded) Get<Wobble>().Play();
    }
}
