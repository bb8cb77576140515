namespace Strovia.Game.ai;

/// <summary>Zarurar and VediVazar as opponents of the story: they use every opening for a grab, and dash in under projectiles.</summary>
public sealed class ZarurarBrain : Brain
{
    protected override float ChooseDistance(float groundHeightGap) =>
        groundHeightGap <= 0.5f ? 2.3f + Common.Rnd(3f, me) : base.ChooseDistance(groundHeightGap);
    protected override float CrawlStrideFactor => 0.5f;
    protected override float WalkStrideFactor => 1 / 1.1f;

    /// <summary>No random evasion: that is for players, and this brain decides itself when to evade.</summary>
    protected override bool TryOverrideFrame()
    {
        if (IsPlanningFrame) info.evadePercent = 0;
        return false;
    }

    protected override bool Decide() =>
        FollowUpHit()
        || AmbushDownedFoe(50)
        || GrabVulnerableFoe(40)
        || PunishRisingJump(10, AI_WHIFFGRAB)
        || GrabUpClose(15)
        || PunishGuard(30, AI_WHIFFGRAB)
        || PunishAfterWait(25, 20, AI_WHIFFGRAB)
        || PunishWhiff(25, move: AI_WHIFFGRAB)
        || DuckBall()
        || HopBallFromLowerFoeEarly(maxRoll: 39)
        || HopCloseBallEarly()
        || HopBallEarly(maxDx: 4)
        || SlideBelowBall(maxDy: 0.5f)
        || DashAtLowerShooter()
        || AnswerShotAtOnce()
        || SlipPastCloseBallEarly()
        || SlipPastFarBallEarly()
        || GoToFoesPlatform()
        || UseSuper(minRoll: 61)
        || Grab()
        || UseCommandGrab()
        || CounterAttack()
        || CounterIncomingAttackOrJump()
        || JumpAtFoeAbove(minDx: 2, maxDx: 4.5f)
        || JumpUpAtFoeAbove(maxRoll: 69)
        || (IsSafeToAttack && (
            Poke(maxRoll: 29, maxDx: 3.1f)
            || UseFootsie(maxRoll: 33, minDx: 2.5f, maxDx: 3.5f)
            || UseRangedAttack(maxRoll: 34, maxDx: 4.2f)
            || UseMixup(maxRoll: 52)
            || JumpCloser(maxRoll: 55, minDx: 3.5f, maxDx: 5)
            || JumpAwayAsRangedFighter(maxRoll: 50, maxDx: 6)
            || PokeFromAfar(minRoll: 71, maxDx: 3.8f)))
        || UseJumpSpecial(maxRoll: 19, maxDx: 5)
        || DashFromMidRange(minRoll: 61, maxDx: 4)
        || DashFromAfar(minRoll: 71, minDx: 3, maxDx: 5)
        || ShootHigh()
        || Shoot(minRoll: 71, minDx: 3, maxDx: 5)
        || DashAtRangedFoe()
        || ShootAtRangedFoe()
        || UseJumpSpecialOnRangedFoe(maxRoll: 52)
        || UseMixupOnRangedFoe();

    /// <summary>The shooter stands a little lower, and the projectile passes at the fighter's feet.</summary>
    private bool DashAtLowerShooter() =>
        foe.isShootBall() && IsBetween(dy, -1.2f, -0.2f) && Math.Abs(futureBallDy) < 0.2f && IsRollBetween(40, 70) && foe.stateFrame <= 27 && dx < 5
            && StartIfReady(info.aiFarDash);
}
