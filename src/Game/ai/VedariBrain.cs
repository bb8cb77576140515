namespace Strovia.Game.ai;

/// <summary>Vedari and Prawn grab at every opening, have a move that hits don't stop, and jump over projectiles.</summary>
public sealed class VedariBrain : Brain
{
    protected override float ChooseDistance(float groundHeightGap) =>
        groundHeightGap > 1.5f ? base.ChooseDistance(groundHeightGap) : 2.5f + Common.Rnd(groundHeightGap <= 0.5f ? 2 : 3, me);

    protected override float CrawlStrideFactor => 0.5f;
    protected override float WalkStrideFactor => 1 / 1.1f;

    protected override bool Decide() =>
        AmbushDownedFoe(50)
        || GrabVulnerableFoe(30)
        || PunishRisingJump(20, AI_WHIFFGRAB)
        || GrabUpClose(20)
        || PunishGuard(25, AI_WHIFFGRAB)
        || PunishAfterWait(20, 20, AI_WHIFFGRAB)
        || PunishWhiff(25)
        || Duck(80, closeDx: 3)
        || HopOverBalls(maxRoll: 39)
        || (ball != null && IsRollBetween(30, 49) && ballChestDy < 1 && IsBetween(ballDx, 2.5f, 5) && Start(AI_JUMPY))
        || SlideBelowShot()
        || AnswerShotAtOnce()
        || SlipPastCloseBall()
        || SlipPastFarBall(maxRoll: 70)
        || GoToFoesPlatform()
        || UseSuperOrGrab()
        || CounterAttack(30)
        || CounterIncomingAttackOrJump()
        || JumpAtFoeAbove()
        || JumpAtFoeAbove(minRoll: 81, maxRoll: HighestRoll, minDx: 3, maxDx: 5)
        || JumpUpAtFoeAbove(maxRoll: 59, maxDx: 4)
        || (IsSafeToAttack && (
            Poke(maxRoll: 29, maxDx: 3.3f)
            || UseArmorMove(0, 19, minDy: -0.5f, maxDy: 3, minDx: 2.5f, maxDx: 4.3f)
            || UseFootsie(maxRoll: 45, maxDx: 3.9f)
            || UseRangedAttack(maxDx: 4.5f)
            || UseMixup(maxRoll: 55, maxDx: 5)
            || JumpCloser(maxRoll: 65, maxDx: 4.5f)
            || JumpAwayAsRangedFighter(maxRoll: 55, maxDx: 6)
            || PokeFromAfar(minRoll: 71, maxDx: 3.5f)))
        || UseJumpSpecial(maxRoll: 34, maxDx: 5.5f)
        || DashFromMidRange(minRoll: 61, maxDx: 5)
        || DashFromAfar(minRoll: 71, minDx: 3, maxDx: 5.8f)
        || ShootHigh()
        || Shoot(minRoll: 71, minDx: 3, maxDx: 5)
        || DashAtRangedFoe(maxRoll: 49, maxDx: 4.8f)
        || ShootAtRangedFoe()
        || UseJumpSpecialOnRangedFoe()
        || UseMixupOnRangedFoe(maxRoll: 70);
}
