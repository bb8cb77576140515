namespace Strovia.Game.ai;

/// <summary>Vedari and Prawn grab at every opening, have a move that hits don't stop, and jump over projectiles.</summary>
public sealed class VedariBrain : Brain
{
    protected override float PreferredDistance(float groundGap) =>
        groundGap > 1.5f ? base.PreferredDistance(groundGap) : 2.5f + Common.Rnd(groundGap <= 0.5f ? 2 : 3, me);

    protected override float CrawlStride => 0.5f;
    protected override float WalkStride => 1 / 1.1f;

    protected override bool Decide() =>
        HurtTargetSetup(50)
        || WhiffGrab(30)
        || RisingJumpPunish(20, AI_WHIFFGRAB)
        || CloseWhiffGrab(20)
        || GuardPunish(25, AI_WHIFFGRAB)
        || WaitPunish(20, 20, AI_WHIFFGRAB)
        || WhiffReaction(25)
        || Duck(80, near: 3)
        || HopOverBalls(to: 39)
        || (ball != null && Roll(30, 49) && byChest < 1 && IsBetween(bx, 2.5f, 5) && Start(AI_JUMPY))
        || Slide()
        || AnswerShotAtOnce()
        || BallPasserClose()
        || BallPasserFar(to: 70)
        || MeetOnOneLevel()
        || SuperOrGrab()
        || Counter(30)
        || StopDashOrJump()
        || HighApproachJump()
        || HighApproachJump(from: 81, to: HighestRoll, near: 3, far: 5)
        || JumpIn(to: 59, far: 4)
        || (IsSafeToAttack && (
            Poke(to: 29, far: 3.3f)
            || Armor(0, 19, low: -0.5f, high: 3, near: 2.5f, far: 4.3f)
            || Footsie(to: 45, far: 3.9f)
            || RangedAttack(far: 4.5f)
            || MidMixup(to: 55, far: 5)
            || ApproachJump(to: 65, far: 4.5f)
            || RangedRetreatJump(to: 55, far: 6)
            || FarPoke(from: 71, far: 3.5f)))
        || JumpSpecial(to: 34, far: 5.5f)
        || MidDash(from: 61, far: 5)
        || FarDash(from: 71, near: 3, far: 5.8f)
        || ShootHigh()
        || Projectile(from: 71, near: 3, far: 5)
        || RangedMidDash(to: 49, far: 4.8f)
        || RangedProjectile()
        || RangedJumpSpecial()
        || RangedMidMixup(to: 70);
}
