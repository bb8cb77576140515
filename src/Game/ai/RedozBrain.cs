namespace Strovia.Game.ai;

/// <summary>Redoz punishes every opening, and has a move that hits don't stop.</summary>
public sealed class RedozBrain : Brain
{
    protected override float ChooseDistance(float groundHeightGap) => groundHeightGap <= 0.5f ? 2 + Common.Rnd(2, me) : base.ChooseDistance(groundHeightGap);

    protected override bool Decide() =>
        PunishVulnerableFoe(50)
        || AmbushDownedFoe(50)
        || GrabUpClose(25)
        || PunishGuard(25, AI_WHIFFGRAB)
        || PunishAfterWait(25, 20, AI_WHIFFGRAB)
        || PunishWhiff(25)
        || Duck(80, closeDx: 3)
        || HopOverBalls(maxRoll: 29)
        || SlideBelowShot()
        || JumpOverShot(maxShotFrame: 9)
        || JumpAtRangedFoe()
        || StrikeBallAway(minRoll: 71)
        || SlipPastCloseBall()
        || SlipPastFarBall()
        || GoToFoesPlatform()
        || UseSuperOrGrab()
        || CounterAttack()
        || CounterDashOrLongReach(13)
        || Uppercut(30, maxDy: 2.5f, maxDx: 2.5f)
        || CatchInAir()
        || JumpUpAtFoeAbove(maxDx: 4)
        || (IsSafeToAttack && (
            Poke(maxRoll: 23)
            || UseFootsie(minRoll: 30, maxRoll: 50, maxDx: 4.5f)
            || (!foe.isRanged() && UseArmorMove(60, HighestRoll, minDy: -1, maxDy: 2, minDx: 2, maxDx: 4.5f))
            || UseMixup(maxRoll: 40, maxDx: 4)
            || UseRangedAttack(maxDx: 4.5f)
            || JumpCloser(maxRoll: 50, minDx: 4, maxDx: 5)
            || JumpAwayAsRangedFighter(maxRoll: 50, maxDx: 6)
            || PokeFromAfar(minRoll: 71, maxDx: 3)))
        || UseJumpSpecial(maxDx: 4)
        || DashFromMidRange(minRoll: 71, maxDx: 3.8f)
        || DashFromAfar(minRoll: 81, maxDx: 4.5f)
        || ShootHigh()
        || Shoot(minRoll: 71, minDx: 3, maxDx: 5)
        || AttackRangedFoe();
}
