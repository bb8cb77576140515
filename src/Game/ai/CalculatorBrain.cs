namespace Strovia.Game.ai;

/// <summary>The Calculator, once he stands on the ground; see <see cref="CalculatorPhases"/>.</summary>
public sealed class CalculatorBrain : Brain
{
    protected override float ChooseDistance(float groundHeightGap) => groundHeightGap <= 0.5f ? 2.5f + Common.Rnd(3, me) : base.ChooseDistance(groundHeightGap);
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
            Poke(maxDx: 3.5f)
            || UseFootsie(maxRoll: 30, maxDx: 4.5f)
            || UseMixup(maxRoll: 40, maxDx: 4)
            || UseRangedAttack(maxRoll: 14, maxDx: 4.5f)
            || JumpInOrAway()
            || PokeFromAfar(minRoll: 81, maxDx: 3.5f)))
        || JumpOrDashIn()
        || ShootHighFromAfar(minRoll: 66)
        || ShootHighAfterShot()
        || Shoot(minRoll: 61, maxDx: 5.5f)
        || DashAtRangedFoe()
        || ShootAtRangedFoe(minDx: 3.5f)
        || UseJumpSpecialOnRangedFoe()
        || UseMixupOnRangedFoe();
}
