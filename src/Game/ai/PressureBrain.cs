namespace Strovia.Game.ai;

/// <summary>Gou and Rusty: they jump in high and poke from afar, and never wait long.</summary>
public sealed class PressureBrain : Brain
{
    protected override float PreferredDistance(float groundGap) => groundGap <= 0.5f ? 2 + Common.Rnd(2, me) : base.PreferredDistance(groundGap);
    protected override float CrawlStride => 0.5f;
    protected override float WalkStride => 1 / 1.1f;

    protected override bool Decide() =>
        HurtTargetSetup(50)
        || WhiffPunish()
        || RisingJumpPunish(10, AI_WHIFFPUNISH)
        || CloseWhiffGrab(10)
        || GuardPunish(10, AI_WHIFFGRAB)
        || WaitPunish(10, 20, AI_WHIFFGRAB)
        || WhiffReaction(20)
        || Duck(80, near: 3)
        || HopOverBalls()
        || Slide()
        || AnswerShotAtOnce()
        || BallPasserClose()
        || BallPasserFar(to: 70)
        || MeetOnOneLevel()
        || SuperOrGrab()
        || Counter(30)
        || StopDashOrJump()
        || HighApproachJump()
        || JumpIn(to: 59, far: 4)
        || (IsSafeToAttack && (
            Poke(to: 29, far: 3.1f)
            || AttackFromMidRange()
            || ApproachJump(to: 45, far: 4)
            || RangedRetreatJump(to: 50, far: 6)
            || FarPoke(from: 71, far: 3.8f)))
        || JumpSpecial(to: 14, far: 4.5f)
        || MidDash(from: 76, far: 3.8f)
        || FarDash(from: 81, far: 4.5f)
        || ShootHigh()
        || Projectile(from: 71, near: 3, far: 5)
        || ReachRangedFighters();
}
