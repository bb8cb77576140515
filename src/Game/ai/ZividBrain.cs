namespace Strovia.Game.ai;

/// <summary>Davoz and Zivid keep to the middle of the arena and shoot from there.</summary>
public sealed class ZividBrain : Brain
{
    protected override float ChooseDistance(float groundHeightGap) =>
        groundHeightGap <= 0.5f ? 3 + Common.Rnd(3, me) : groundHeightGap > 1.5f ? base.ChooseDistance(groundHeightGap) : 2.5f + Common.Rnd(3, me);

    protected override float TerritoryRadius => CentralRadius;

    protected override bool Decide() =>
        ApproachCarefully()
        || HopOverBalls()
        || SlipPastShooter()
        || StrikeOrSlipPastBalls()
        || GoToFoesPlatform()
        || UseSuperOrGrab()
        || CounterAttack()
        || CounterDashOrLongReach(12)
        || Uppercut(35, maxDy: 3, maxDx: 2.4f)
        || UseAntiAir(minRoll: 26, minDy: 2, maxDx: 4)
        || JumpUpAtFoeAbove(minDx: 0.6f)
        || (IsSafeToAttack && (
            Poke(maxDx: 3.2f)
            || UseFootsie(maxRoll: 30, maxDx: 4.5f)
            || UseRangedAttack(maxRoll: 14, maxDx: 4.5f)
            || UseMixup(maxDx: 5)
            || JumpInOrAway()
            || PokeFromAfar(minRoll: 81)))
        || UseJumpSpecial()
        || DashFromMidRange(minRoll: 71, maxDx: 3.5f)
        || DashFromAfar(minRoll: 71, maxDx: 5)
        || ShootHighFromAfar(minRoll: 66)
        || ShootHighAfterShot()
        || Shoot(minRoll: 61, maxDx: 5.5f)
        || DashAtRangedFoe()
        || ShootAtRangedFoe(minDx: 3.5f)
        || UseJumpSpecialOnRangedFoe()
        || UseMixupOnRangedFoe();
}
