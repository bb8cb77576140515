namespace Strovia.Game.ai;

/// <summary>Cosmo and Zididezodo, the two parts of the Calculator who fight on foot.</summary>
public sealed class CosmoBrain : Brain
{
    protected override float GetWalkSpeedFactor(bool isBackward) => me.aiDuck ? 0.6f : 1;

    protected override bool Decide() =>
        ApproachCarefully()
        || HopOverBalls()
        || SlipPastShooter()
        || AttackAcrossStair()
        || IsFoeOutOfReach()
        || Grab()
        || CounterAttack()
        || CounterIncomingAttackOrJump()
        || JumpUpAtFoeAbove(minDx: 0.6f, maxDx: 4)
        || (IsSafeToAttack && (
            Poke(maxRoll: 16)
            || UseFootsie(maxRoll: 30, maxDx: 4)
            || UseMixup(maxRoll: 40)
            || UseRangedAttack()
            || JumpInOrAway()))
        || PokeFromAfar(minRoll: 85, maxDx: 3.3f)
        || DashFromMidRange(minRoll: 71, minDx: 2.5f)
        || Shoot()
        || DashAtRangedFoe()
        || ShootAtRangedFoe()
        || UseMixupOnRangedFoe()
        || CloseIn();
}
