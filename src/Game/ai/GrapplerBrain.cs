namespace Strovia.Game.ai;

/// <summary>Bild and Rizadizuz use every opening for a grab.</summary>
public sealed class GrapplerBrain : Brain
{
    protected override float ChooseDistance(float groundHeightGap) => groundHeightGap <= 0.5f ? 2 + Common.Rnd(2, me) : base.ChooseDistance(groundHeightGap);

    protected override bool Decide() =>
        GrabVulnerableFoe(50)
        || AmbushDownedFoe(50)
        || GrabUpClose(25)
        || PunishGuard(25, AI_WHIFFGRAB)
        || PunishAfterWait(25, 20, AI_WHIFFGRAB)
        || PunishWhiff(25)
        || Duck(80, closeDx: 3)
        || HopOverBalls(maxRoll: 29)
        || SlideBelowShot()
        || JumpOverShot(maxShotFrame: 9)
        || JumpAtRangedFoe()
        || StrikeBallAway(minRoll: 71)
        || SlipPastCloseBall()
        || SlipPastFarBall()
        || GoToFoesPlatform()
        || UseSuper()
        || Grab(chanceIfVulnerable: 70)
        || UseCommandGrab()
        || CounterAttack(35)
        || CounterDashOrLongReach(13)
        || Uppercut(23, maxDy: 2.5f, maxDx: 2.5f)
        || CatchInAir()
        || JumpUpAtFoeAbove(maxDx: 4)
        || (IsSafeToAttack && (
            Poke(maxRoll: 23, maxDx: 2.5f)
            || AttackFromMidRange()
            || JumpCloser(maxRoll: 50, minDx: 4, maxDx: 5)
            || JumpAwayAsRangedFighter(maxRoll: 50, maxDx: 6)
            || PokeFromAfar(minRoll: 71, maxDx: 3)))
        || UseJumpSpecial(maxDx: 4)
        || DashFromMidRange(minRoll: 71, maxDx: 3.8f)
        || DashFromAfar(minRoll: 81, maxDx: 4.5f)
        || ShootHigh()
        || Shoot(minRoll: 71, minDx: 3, maxDx: 5)
        || AttackRangedFoe();
}
