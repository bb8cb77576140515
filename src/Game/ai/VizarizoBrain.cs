namespace Strovia.Game.ai;

/// <summary>Vizarizo as an opponent of the story: he follows his own projectiles, and his pokes reach far.</summary>
public sealed class VizarizoBrain : Brain
{
    protected override float ChooseDistance(float groundHeightGap) =>
        groundHeightGap > 1.5f ? 1 + Common.Rnd(4f, me)
        : groundHeightGap > 0.5f ? 3 + Common.Rnd(2f, me)
        : me.prevState == ST_SKILLX ? 1
        : 2 + Common.Rnd(3f, me);

    protected override bool Decide() =>
        AmbushDownedFoe(40)
        || CounterAfterRising(35, maxDx: 2.6f)
        || FollowUpHit(maxDx: 4)
        || GrabUpClose(10, maxDx: 2.4f)
        || PunishGuard(20, AI_WHIFFPUNISH, maxDx: 3.8f)
        || PunishWhiffWithSkill()
        || PunishWhiff(20, maxDx: 3, move: AI_WHIFFGRAB)
        || PunishVulnerableFoe(25)
        || FollowOwnBall()
        || Duck()
        || SlipPastBallWithoutMeter()
        || HopBallFromLowerFoeEarly()
        || HopCloseBallEarly(maxRoll: 24, maxDx: 2)
        || HopBallEarly(maxRoll: 29, minDx: 1)
        || SlideBelowShot(maxDx: 3)
        || JumpAtShooter()
        || StrikeBallAway(minRoll: 8)
        || SlipPastBallsInTime()
        || GoToFoesPlatform()
        || UseSuperOrGrab()
        || CounterAttack(maxDx: 2.2f)
        || CounterDashOrLongReach()
        || Uppercut(40, minDy: 0, maxDy: 2.4f)
        || CatchJump()
        || JumpUpAtFoeAbove(maxRoll: 54, minDx: 2, maxDx: 4)
        || JumpAtFoeAbove(minRoll: 51, maxRoll: 64, minDx: 3, maxDx: 5)
        || (IsSafeToAttack && (
            Poke(maxRoll: 24, maxDx: 4.5f)
            || UseFootsie(maxDx: 4)
            || UseMixup(maxRoll: 55, minDx: 2.2f, maxDx: 5)
            || UseRangedAttack(maxRoll: 29, maxDx: 4.5f)
            || JumpCloser(maxRoll: 65, minDx: 3, maxDx: 4.5f)
            || JumpAwayAsRangedFighter(maxRoll: 50, maxDx: 6)
            || PokeFromAfar(minRoll: 81, maxDx: 2.9f)))
        || UseJumpSpecial()
        || DashFromMidRange(maxDx: 4)
        || DashFromAfar(minDx: 2.7f, maxDx: 5)
        || ShootHigh()
        || ShootAtGuard()
        || (futureBallDx > 2.2f && Shoot(minRoll: 66, minDx: 2.3f, maxDx: 4))
        || ShootFromAfar(maxRoll: 39, maxDx: 7, minBallDistance: 2.2f)
        || DashAtRangedFoe()
        || ShootAtRangedFoe()
        || UseJumpSpecialOnRangedFoe(maxRoll: 55)
        || UseMixupOnRangedFoe();

    /// <summary>Passes a projectile even before the meter of that move is full, if the fighter could shoot.</summary>
    private bool SlipPastBallWithoutMeter() =>
        ball != null && foe.stateFrame < 40 && IsRollBetween(0, 69) && Math.Abs(futureBallDy) < 2 && IsBetween(futureBallDx, 1, 4)
        && me.hasMove(info.aiProjectile) && !me.hasMove(info.aiBallPasserClose) && Start(info.aiBallPasserClose);

    private bool JumpAtShooter()
    {
        if (Math.Abs(dy) >= 0.5f || foe.stateFrame > 14 || dx >= 7) return false;
        if (foe.isShootBall() && IsRollBetween(30, 70)) return StartLocally(AI_JUMPFWD);
        return foe.isRanged() && IsRollBetween(30, 40) && foe.state == foe.defaultState && StartLocally(dx > 5.2f ? AI_DOUBLEJUMPFWD : AI_JUMPFWD);
    }

    private bool CatchJump() =>
        !isThreatenedFromAbove && IsRollBetween(31, 59) && IsBetween(futureDy, 0, 2.2f) && IsBetween(futureDx, 2, 3.3f) && me.hasMove(info.aiAntiAirMid)
            && StartLocally(info.aiAntiAirMid);
}
