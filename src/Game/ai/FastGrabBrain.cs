namespace Strovia.Game.ai;

/// <summary>Pauline, April and Bouncer punish every opening at once, whatever the roll.</summary>
public sealed class FastGrabBrain : Brain
{
    protected override float PreferredDistance(float groundGap) => groundGap <= 0.5f ? 2 + Common.Rnd(2, me) : base.PreferredDistance(groundGap);

    protected override bool Decide() =>
        (foe.isVulnerable() && IsClose(4.5f) && Start(AI_WHIFFPUNISH))
        || HurtTargetSetup(50)
        || CloseWhiffGrab(15)
        || GuardPunish(15, AI_WHIFFGRAB)
        || WaitPunish(20, 25, AI_WHIFFPUNISH)
        || WhiffReaction(25)
        || Duck(80, near: 3)
        || GrabEvasion()
        || HopOverBalls(to: 29)
        || Slide()
        || ShotJump(lastFrame: 9)
        || ShotJumpRangedTarget()
        || StrikeOrPassBalls()
        || MeetOnOneLevel()
        || SuperOrGrab()
        || Counter()
        || StopDashOrJump()
        || JumpIn(to: 59, far: 4)
        || (IsSafeToAttack && (
            Poke(far: 2.5f)
            || AttackFromMidRange()
            || ApproachJump(to: 45, far: 4)
            || RangedRetreatJump(to: 50, far: 6)
            || FarPoke(from: 71, far: 3)))
        || JumpSpecial()
        || MidDash(from: 81, far: 3.5f)
        || FarDash(from: 81, far: 4.5f)
        || ShootHigh()
        || Projectile(from: 71, near: 3, far: 5)
        || ReachRangedFighters();
}
