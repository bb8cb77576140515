namespace Strovia.Game.ai;

/// <summary>Gou and Rusty: they jump in high and poke from afar, and never wait long.</summary>
public sealed class PressureBrain : Brain
{
    protected override float ChooseDistance(float groundHeightGap) => groundHeightGap <= 0.5f ? 2 + Common.Rnd(2, me) : base.ChooseDistance(groundHeightGap);
    protected override float CrawlStrideFactor => 0.5f;
    protected override float WalkStrideFactor => 1 / 1.1f;

    protected override bool Decide() =>
        AmbushDownedFoe(50)
        || PunishVulnerableFoe()
        || PunishRisingJump(10, AI_WHIFFPUNISH)
        || GrabUpClose(10)
        || PunishGuard(10, AI_WHIFFGRAB)
        || PunishAfterWait(10, 20, AI_WHIFFGRAB)
        || PunishWhiff(20)
        || Duck(80, closeDx: 3)
        || HopOverBalls()
        || SlideBelowShot()
        || AnswerShotAtOnce()
        || SlipPastCloseBall()
        || SlipPastFarBall(maxRoll: 70)
        || GoToFoesPlatform()
        || UseSuperOrGrab()
        || CounterAttack(30)
        || CounterIncomingAttackOrJump()
        || JumpAtFoeAbove()
        || JumpUpAtFoeAbove(maxRoll: 59, maxDx: 4)
        || (IsSafeToAttack && (
            Poke(maxRoll: 29, maxDx: 3.1f)
            || AttackFromMidRange()
            || JumpCloser(maxRoll: 45, maxDx: 4)
            || JumpAwayAsRangedFighter(maxRoll: 50, maxDx: 6)
            || PokeFromAfar(minRoll: 71, maxDx: 3.8f)))
        || UseJumpSpecial(maxRoll: 14, maxDx: 4.5f)
        || DashFromMidRange(minRoll: 76, maxDx: 3.8f)
        || DashFromAfar(minRoll: 81, maxDx: 4.5f)
        || ShootHigh()
        || Shoot(minRoll: 71, minDx: 3, maxDx: 5)
        || AttackRangedFoe();
}
