namespace Strovia.Game.ai;

/// <summary>Pauline, April and Bouncer punish every opening at once, whatever the roll.</summary>
public sealed class FastGrabBrain : Brain
{
    protected override float ChooseDistance(float groundHeightGap) => groundHeightGap <= 0.5f ? 2 + Common.Rnd(2, me) : base.ChooseDistance(groundHeightGap);

    protected override bool Decide() =>
        (foe.isVulnerable() && IsClose(4.5f) && Start(AI_WHIFFPUNISH))
        || AmbushDownedFoe(50)
        || GrabUpClose(15)
        || PunishGuard(15, AI_WHIFFGRAB)
        || PunishAfterWait(20, 25, AI_WHIFFPUNISH)
        || PunishWhiff(25)
        || Duck(80, closeDx: 3)
        || EvadeGrab()
        || HopOverBalls(maxRoll: 29)
        || SlideBelowShot()
        || JumpOverShot(maxShotFrame: 9)
        || JumpAtRangedFoe()
        || StrikeOrSlipPastBalls()
        || GoToFoesPlatform()
        || UseSuperOrGrab()
        || CounterAttack()
        || CounterIncomingAttackOrJump()
        || JumpUpAtFoeAbove(maxRoll: 59, maxDx: 4)
        || (IsSafeToAttack && (
            Poke(maxDx: 2.5f)
            || AttackFromMidRange()
            || JumpCloser(maxRoll: 45, maxDx: 4)
            || JumpAwayAsRangedFighter(maxRoll: 50, maxDx: 6)
            || PokeFromAfar(minRoll: 71, maxDx: 3)))
        || UseJumpSpecial()
        || DashFromMidRange(minRoll: 81, maxDx: 3.5f)
        || DashFromAfar(minRoll: 81, maxDx: 4.5f)
        || ShootHigh()
        || Shoot(minRoll: 71, minDx: 3, maxDx: 5)
        || AttackRangedFoe();
}
