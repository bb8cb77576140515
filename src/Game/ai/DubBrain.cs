namespace Strovia.Game.ai;

/// <summary>Duberry follows up every hit, answers a miss with his special move, and likes to throw.</summary>
public sealed class DubBrain : Brain
{
    protected override float PredictVelY(GameObj obj) => obj.vel.y;

    protected override float ChooseDistance(float groundHeightGap) =>
        groundHeightGap <= 0.5f ? 1.5f + Common.Rnd(4f, me) : groundHeightGap > 1.5f ? 1 + Common.Rnd(4f, me) : 2 + Common.Rnd(3f, me);

    protected override bool Decide() =>
        AmbushDownedFoe(50)
        || FollowUpHit()
        || GrabUpClose(20, maxDx: 2.5f)
        || PunishGuard(25, AI_WHIFFPUNISH)
        || PunishWhiffWithSkill()
        || PunishVulnerableFoe(25)
        || Duck()
        || HopBallFromLowerFoeEarly()
        || SlipPastBallFromBelow()
        || HopCloseBallEarly(maxRoll: 24, maxDx: 2)
        || HopBallFromAfar()
        || AdvanceUnderFire()
        || SlipPastBallsInTime()
        || GoToFoesPlatform()
        || UseSuperOrGrab()
        || CounterAttack(50)
        || CounterDashOrLongReach()
        || Uppercut(50, maxDx: 2.2f)
        || UseAntiAir(minRoll: 31, maxRoll: 59, maxDx: 3.5f)
        || JumpUpAtFoeAbove(maxRoll: 54)
        || (IsSafeToAttack && (
            Poke(maxRoll: 27, maxDx: 2.8f)
            || UseFootsie(maxRoll: 43, maxDx: 3.8f)
            || UseMixup(maxRoll: 45, maxDx: 4)
            || UseRangedAttack(maxDx: 4.5f)
            || JumpCloser(maxRoll: 55, minDx: 2.9f, maxDx: 4.5f)
            || JumpAwayAsRangedFighter(maxRoll: 50, maxDx: 6)
            || PokeFromAfar(minRoll: 81, maxDx: 2.9f)))
        || JumpOrDashIn()
        || ShootHigh()
        || ShootAtGuard()
        || (futureBallDx > 2.5f && Shoot(minRoll: 41, minDx: 2.3f, maxDx: 4))
        || ShootFromAfar()
        || DashAtRangedFoe()
        || ShootAtRangedFoe()
        || UseJumpSpecialOnRangedFoe()
        || UseMixupOnRangedFoe(maxRoll: 65, maxDx: 4);

    private bool SlipPastBallFromBelow() =>
        foe.groundPos.y < me.groundPos.y && IsRollBetween(0, 69) && WillBallHit(-1, 2, 0.5f) && StartIfReady(info.aiBallPasserClose);
    private bool HopBallFromAfar() => IsRollBetween(30, 54) && dx > 4.5f && WillBallHit(1, 4, 1) && Start(AI_JUMPFWD);
}
