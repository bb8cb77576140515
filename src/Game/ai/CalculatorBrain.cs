namespace Strovia.Game.ai;

/// <summary>The Calculator, once he stands on the ground; see <see cref="CalculatorPhases"/>.</summary>
public sealed class CalculatorBrain : Brain
{
    protected override float PreferredDistance(float groundGap) => groundGap <= 0.5f ? 2.5f + Common.Rnd(3, me) : base.PreferredDistance(groundGap);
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
            Poke(far: 3.5f)
            || Footsie(to: 30, far: 4.5f)
            || MidMixup(to: 40, far: 4)
            || RangedAttack(to: 14, far: 4.5f)
            || JumpInOrAway()
            || FarPoke(from: 81, far: 3.5f)))
        || JumpOrDashIn()
        || ProjectileHigh(from: 66)
        || ProjectileRepeat()
        || Projectile(from: 61, far: 5.5f)
        || RangedMidDash()
        || RangedProjectile(near: 3.5f)
        || RangedJumpSpecial()
        || RangedMidMixup();
}
