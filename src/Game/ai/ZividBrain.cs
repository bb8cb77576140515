namespace Strovia.Game.ai;

/// <summary>Davoz and Zivid keep to the middle of the arena and shoot from there.</summary>
public sealed class ZividBrain : Brain
{
    protected override float PreferredDistance(float groundGap) =>
        groundGap <= 0.5f ? 3 + Common.Rnd(3, me) : groundGap > 1.5f ? base.PreferredDistance(groundGap) : 2.5f + Common.Rnd(3, me);

    protected override float TerritoryRadius => CentralRadius;

    protected override bool Decide() =>
        ApproachCarefully()
        || HopOverBalls()
        || GetPastShooter()
        || StrikeOrPassBalls()
        || MeetOnOneLevel()
        || SuperOrGrab()
        || Counter()
        || CounterDash(12)
        || Uppercut(35, high: 3, far: 2.4f)
        || AntiAir(from: 26, low: 2, far: 4)
        || JumpIn(near: 0.6f)
        || (IsSafeToAttack && (
            Poke(far: 3.2f)
            || Footsie(to: 30, far: 4.5f)
            || RangedAttack(to: 14, far: 4.5f)
            || MidMixup(far: 5)
            || JumpInOrAway()
            || FarPoke(from: 81)))
        || JumpSpecial()
        || MidDash(from: 71, far: 3.5f)
        || FarDash(from: 71, far: 5)
        || ProjectileHigh(from: 66)
        || ProjectileRepeat()
        || Projectile(from: 61, far: 5.5f)
        || RangedMidDash()
        || RangedProjectile(near: 3.5f)
        || RangedJumpSpecial()
        || RangedMidMixup();
}
