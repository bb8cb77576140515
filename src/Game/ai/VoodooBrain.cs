namespace Strovia.Game.ai;

/// <summary>Voodoos come slowly and in numbers; the camera doesn't follow them.</summary>
public sealed class VoodooBrain : Brain
{
    protected override bool TryImmediateMove()
    {
        if (me.cameraTarget != null) me.cameraTarget.Enabled = false;
        return false;
    }

    protected override float ChooseDistance(float groundHeightGap) => groundHeightGap <= 0.5f ? 3.5f + Common.Rnd(2, me) : base.ChooseDistance(groundHeightGap);
    protected override float GetWalkSpeedFactor(bool isBackward) => 0.5f;

    protected override bool Decide() =>
        ApproachCarefully()
        || HopBallFromLowerFoe(maxRoll: 29)
        || HopCloseBall(maxRoll: 14)
        || HopBall(maxRoll: 29)
        || SlideBelowShot(maxRoll: 50)
        || JumpOverShot(maxRoll: 45)
        || JumpAtRangedFoe(maxRoll: 35)
        || IsFoeOutOfReach()
        || Grab()
        || CounterAttack()
        || CounterIncomingAttackOrJump()
        || (IsSafeToAttack && (
            Poke(maxRoll: 5)
            || UseFootsie(maxRoll: 25, maxDx: 4)
            || UseMixup(maxRoll: 40)
            || UseRangedAttack()
            || JumpCloser(maxRoll: 45, maxDx: 4)
            || PokeFromAfar(minRoll: 91, maxDx: 3)))
        || DashFromMidRange(minRoll: 76, minDx: 2.5f, maxDx: 4)
        || Shoot()
        || DashAtRangedFoe()
        || ShootAtRangedFoe()
        || UseMixupOnRangedFoe()
        || CloseIn();
}
