namespace Strovia.Game.ai;

/// <summary>Duduzo keeps away, crouches under projectiles, and shoots at opponents who jump.</summary>
public sealed class DuduzoBrain : Brain
{
    protected override float PreferredDistance(float groundGap) => groundGap > 1.5f ? 2 + Common.Rnd(3, me) : 3 + Common.Rnd(2, me);
    protected override float RangedStep => 1.5f;

    protected override bool Decide() =>
        ApproachCarefully()
        || HopOverBalls()
        || GetPastShooter()
        || BallWiper(far: 5)
        || BallPasserClose()
        || BallPasserFar(to: 65, far: 6)
        || MeetOnOneLevel()
        || SuperOrGrab()
        || Counter()
        || CounterDash()
        || Uppercut(30, far: 2)
        || JumpIn(to: 69, near: 1.5f, far: 4)
        || ShootIntoAir(far: 5)
        || AntiAir(to: 59, high: 2, far: 5)
        || (IsSafeToAttack && (
            Poke(to: 24, far: 2.5f)
            || Footsie(to: 35, far: 3.5f)
            || RangedAttack(to: 39, far: 5.5f)
            || MidMixup(from: 20, far: 5)
            || JumpInOrAway()
            || FarPoke(far: 2.9f)))
        || JumpSpecial(to: 9, near: 3, far: 5)
        || MidDash(from: 71, far: 5)
        || FarDash(near: 3)
        || ShootHigh()
        || Projectile(from: 61, far: 6)
        || RangedMidDash(far: 4.5f)
        || RangedProjectile(to: 44, near: 3)
        || RangedJumpSpecial()
        || RangedMidMixup(to: 75);
}
