namespace Strovia.Game.ai;

/// <summary>OBoy stays low, counters as soon as he gets up, and has an answer to rapid attacks.</summary>
public sealed class OBoyBrain : Brain
{
    protected override float ChooseDistance(float groundHeightGap) => groundHeightGap <= 0.5f ? 2 + Common.Rnd(2, me) : base.ChooseDistance(groundHeightGap);
    protected override float CrawlStrideFactor => 0.5f;
    protected override float WalkStrideFactor => 1 / 1.1f;

    protected override bool Decide() =>
        AmbushDownedFoe(50)
        || CounterAfterRising(30, maxDx: 2.4f)
        || PunishVulnerableFoe()
        || PunishRisingJump(12, AI_WHIFFGRAB)
        || GrabUpClose(15, maxDx: 2.4f)
        || PunishGuard(22, AI_WHIFFGRAB)
        || PunishAfterWait(25, 20, AI_WHIFFPUNISH)
        || PunishWhiff(25)
        || Duck(80, closeDx: 3)
        || Duck(80, closeDx: 4.5f)
        || HopBallFromLowerFoeEarly()
        || HopCloseBallEarly(maxRoll: 24, maxDx: 2)
        || AdvanceUnderFire()
        || SlipPastBallsInTime()
        || GoToFoesPlatform()
        || UseSuperOrGrab()
        || CounterAttack(30, maxDx: 2)
        || CounterDashOrLongReach(13)
        || Uppercut(30, maxDx: 2.4f)
        || UseAntiAir(maxDx: 4)
        || JumpAtFoeAbove()
        || JumpUpAtFoeAbove(maxRoll: 59, maxDx: 4)
        || (IsSafeToAttack && (
            (foe.isRapids() && IsRollBetween(71, HighestRoll) && IsBetween(futureDy, -1, 0.5f) && futureDx < 3.9f && StartIfReady(info.aiAntiRapids))
            || Poke(maxRoll: 29, maxDx: 3.7f)
            || UseRangedAttack(maxDx: 4.5f)
            || UseFootsieOnAnybody()
            || UseMixup(maxRoll: 60, maxDx: 4)
            || JumpCloser(maxRoll: 55, minDx: 3.5f, maxDx: 4.5f)
            || JumpAwayAsRangedFighter(maxRoll: 50, maxDx: 6)
            || PokeFromAfar(minRoll: 71, maxDx: 3.8f)))
        || UseJumpSpecial(maxRoll: 17, maxDx: 4.5f)
        || DashFromMidRange(minRoll: 76, maxDx: 3.9f)
        || DashFromAfar(minRoll: 86, minDx: 3, maxDx: 4.5f)
        || ShootHigh()
        || Shoot(minRoll: 71, minDx: 3, maxDx: 5)
        || AttackRangedFoe();

    /// <summary>Footsies against any opponent, ranged fighters included.</summary>
    private bool UseFootsieOnAnybody() => IsRollBetween(30, 50) && IsBetween(futureDy, -1, 2) && IsBetween(futureDx, 2, 4.1f) && StartIfReady(info.aiFootsie);
}
