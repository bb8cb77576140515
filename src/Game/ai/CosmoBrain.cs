namespace Strovia.Game.ai;

/// <summary>Cosmo and Zididezodo, the two parts of the Calculator who fight on foot.</summary>
public sealed class CosmoBrain : Brain
{
    protected override float WalkSpeedFactor(bool isBackward) => me.aiDuck ? 0.6f : 1;

    protected override bool Decide() =>
        ApproachCarefully()
        || HopOverBalls()
        || GetPastShooter()
        || AttackAcrossStep()
        || IsOutOfReach()
        || Grab()
        || Counter()
        || StopDashOrJump()
        || JumpIn(near: 0.6f, far: 4)
        || (IsSafeToAttack && (
            Poke(to: 16)
            || Footsie(to: 30, far: 4)
            || MidMixup(to: 40)
            || RangedAttack()
            || JumpInOrAway()))
        || FarPoke(from: 85, far: 3.3f)
        || MidDash(from: 71, near: 2.5f)
        || Projectile()
        || RangedMidDash()
        || RangedProjectile()
        || RangedMidMixup()
        || CloseIn();
}
