namespace Strovia.Game.ai;

/// <summary>Revoduva answers a miss with his special move, and likes to jump in.</summary>
public sealed class RevoduvaBrain : Brain
{
    protected override float ChooseDistance(float groundHeightGap) =>
        groundHeightGap <= 0.5f ? 2.5f + Common.Rnd(1.5f, me) : base.ChooseDistance(groundHeightGap);

    protected override bool Decide() =>
        AmbushDownedFoe(40)
        || FollowUpHit()
        || GrabUpClose(10)
        || PunishGuard(20, AI_WHIFFGRAB)
        || PunishWhiffWithSkill()
        || PunishWhiff(30, maxDx: 3)
        || PunishVulnerableFoe(25)
        || Duck()
        || HopBallFromLowerFoeEarly()
        || HopCloseBallEarly(maxRoll: 24, maxDx: 2)
        || AdvanceUnderFire()
        || SlipPastBallsInTime()
        || GoToFoesPlatform()
        || UseSuperOrGrab()
        || CounterAttack(30)
        || CounterDashOrLongReach(10)
        || Uppercut(40, minDy: 0.5f, maxDy: 2, maxDx: 2.6f)
        || JumpAtFoeAbove(minRoll: 71, maxRoll: HighestRoll, minDy: 0.5f, maxDy: 2.5f, minDx: 2, maxDx: 4.3f)
        || UseAntiAir(maxRoll: 44, minDy: 0.5f, maxDy: 1.2f, minDx: 2.3f, maxDx: 3.3f)
        || JumpUpAtFoeAbove(maxRoll: 74, minDy: 0.5f, maxDy: 2.5f)
        || (IsSafeToAttack && (
            Poke(maxRoll: 27, maxDx: 3.3f)
            || UseFootsie(maxRoll: 35, maxDx: 4)
            || UseMixup(maxDx: 5)
            || UseRangedAttack(maxDy: 1.5f, maxDx: 4.2f)
            || JumpCloser(maxRoll: 55, minDx: 3, maxDx: 4)
            || JumpAwayAsRangedFighter(maxRoll: 50, maxDx: 6)
            || PokeFromAfar(minRoll: 81, maxDx: 2.9f)))
        || UseJumpSpecial()
        || DashFromMidRange(minRoll: 71, maxDx: 3.8f)
        || DashFromAfar(minRoll: 71)
        || ShootHigh()
        || Shoot(minRoll: 61, maxDx: 5)
        || DashAtRangedFoe()
        || ShootAtRangedFoe()
        || UseJumpSpecialOnRangedFoe()
        || UseMixupOnRangedFoe(maxRoll: 65);
}
