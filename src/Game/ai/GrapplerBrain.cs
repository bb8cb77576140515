namespace Strovia.Game.ai;

/// <summary>Bild and Rizadizuz use every opening for a grab.</summary>
public sealed class GrapplerBrain : Brain
{
    protected override float PreferredDistance(float groundGap) => groundGap <= 0.5f ? 2 + Common.Rnd(2, me) : base.PreferredDistance(groundGap);

    protected override bool Decide() =>
        WhiffGrab(50)
        || HurtTargetSetup(50)
        || CloseWhiffGrab(25)
        || GuardPunish(25, AI_WHIFFGRAB)
        || WaitPunish(25, 20, AI_WHIFFGRAB)
        || WhiffReaction(25)
        || Duck(80, near: 3)
        || HopOverBalls(to: 29)
        || Slide()
        || ShotJump(lastFrame: 9)
        || ShotJumpRangedTarget()
        || BallWiper(from: 71)
        || BallPasserClose()
        || BallPasserFar()
        || MeetOnOneLevel()
        || Super()
        || Grab(vulnerableChance: 70)
        || CommandGrab()
        || Counter(35)
        || CounterDash(13)
        || Uppercut(23, high: 2.5f, far: 2.5f)
        || CatchInAir()
        || JumpIn(far: 4)
        || (IsSafeToAttack && (
            Poke(to: 23, far: 2.5f)
            || AttackFromMidRange()
            || ApproachJump(to: 50, near: 4, far: 5)
            || RangedRetreatJump(to: 50, far: 6)
            || FarPoke(from: 71, far: 3)))
        || JumpSpecial(far: 4)
        || MidDash(from: 71, far: 3.8f)
        || FarDash(from: 81, far: 4.5f)
        || ShootHigh()
        || Projectile(from: 71, near: 3, far: 5)
        || ReachRangedFighters();
}
