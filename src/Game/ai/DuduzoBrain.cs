namespace Strovia.Game.ai;

/// <summary>Duduzo keeps away, crouches under projectiles, and shoots at opponents who jump.</summary>
public sealed class DuduzoBrain : Brain
{
    protected override float ChooseDistance(float groundHeightGap) => groundHeightGap > 1.5f ? 2 + Common.Rnd(3, me) : 3 + Common.Rnd(2, me);
    protected override float RangedDistanceReduction => 1.5f;

    protected override bool Decide() =>
        ApproachCarefully()
        || HopOverBalls()
        || SlipPastShooter()
        || StrikeBallAway(maxDx: 5)
        || SlipPastCloseBall()
        || SlipPastFarBall(maxRoll: 65, maxDx: 6)
        || GoToFoesPlatform()
        || UseSuperOrGrab()
        || CounterAttack()
        || CounterDashOrLongReach()
        || Uppercut(30, maxDx: 2)
        || JumpUpAtFoeAbove(maxRoll: 69, minDx: 1.5f, maxDx: 4)
        || ShootIntoAir(maxDx: 5)
        || UseAntiAir(maxRoll: 59, maxDy: 2, maxDx: 5)
        || (IsSafeToAttack && (
            Poke(maxRoll: 24, maxDx: 2.5f)
            || UseFootsie(maxRoll: 35, maxDx: 3.5f)
            || UseRangedAttack(maxRoll: 39, maxDx: 5.5f)
            || UseMixup(minRoll: 20, maxDx: 5)
            || JumpInOrAway()
            || PokeFromAfar(maxDx: 2.9f)))
        || UseJumpSpecial(maxRoll: 9, minDx: 3, maxDx: 5)
        || DashFromMidRange(minRoll: 71, maxDx: 5)
        || DashFromAfar(minDx: 3)
        || ShootHigh()
        || Shoot(minRoll: 61, maxDx: 6)
        || DashAtRangedFoe(maxDx: 4.5f)
        || ShootAtRangedFoe(maxRoll: 44, minDx: 3)
        || UseJumpSpecialOnRangedFoe()
        || UseMixupOnRangedFoe(maxRoll: 75);
}
