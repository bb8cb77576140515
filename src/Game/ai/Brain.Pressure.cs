namespace Strovia.Game.ai;

/// <summary>
/// Rules that the basic brain doesn't use: for fighters who put pressure on their opponent, and for those who predict where a projectile
/// will be.
/// </summary>
public partial class Brain
{
    // ---- Close to the opponent ----

    protected bool FollowUpHit(float maxDx = 2) => foe.state == ST_HURT && IsClose(maxDx) && Start(ST_ATTACK);
    protected bool GrabUpClose(float chance, float maxDx = 2.2f) => Chance(chance) && Math.Abs(dy) < 1 && dx < maxDx && Start(AI_WHIFFGRAB);

    /// <param name="move">AI_WHIFFGRAB or AI_WHIFFPUNISH.</param>
    protected bool PunishGuard(float chance, int move, float maxDx = 3.5f) => Chance(chance) && foe.state == ST_BLOCK && IsClose(maxDx) && Start(move);

    /// <summary>Strikes at an opponent who does nothing, after waiting long enough.</summary>
    protected bool PunishAfterWait(float chance, int waitFrames, int move) => Chance(chance) && me.stateFrame > waitFrames && IsClose(4.5f) && Start(move);

    protected bool PunishRisingJump(float chance, int move) => Chance(chance) && IsClose(2) && futureDy > 1.5f && foe.isJumpAll() && Start(move);

    /// <summary>Punishes a normal attack that misses.</summary>
    protected bool PunishWhiff(float chance, float maxDx = 4.5f, int move = AI_WHIFFPUNISH) =>
        Chance(chance) && foe.isWhiff() && IsClose(maxDx) && Start(move);

    /// <summary>The same with the first special move, whether or not its meter is full.</summary>
    protected bool PunishWhiffWithSkill() => Chance(50) && foe.isWhiff() && IsClose(5) && Start(ST_SKILLX);

    /// <summary>A counter right after getting up.</summary>
    protected bool CounterAfterRising(float chance, float maxDx) =>
        me.prevState == ST_LAND && futureDx < maxDx && Chance(chance) && StartIfReady(info.aiCounter);

    protected bool JumpAtFoeAbove(int minRoll = 61, int maxRoll = 79, float minDy = 1, float maxDy = 3.5f, float minDx = 1.6f, float maxDx = 4) =>
        !isThreatenedFromAbove && IsRollBetween(minRoll, maxRoll) && IsBetween(futureDy, minDy, maxDy) && IsBetween(futureDx, minDx, maxDx)
            && Start(AI_JUMPFWD);

    /// <summary>An anti-air move that goes by where the opponent is, not by where he will be.</summary>
    protected bool CatchInAir() => !isThreatenedFromAbove && IsRollBetween(21, 47) && IsBetween(dy, 1, 2.5f) && dx < 3 && StartIfReady(info.aiAntiAirMid);

    /// <summary>Meets a jump with the ranged attack.</summary>
    protected bool ShootIntoAir(float maxDx) =>
        !isThreatenedFromAbove && IsRollBetween(21, 49) && me.hasMove(info.aiAntiAirMid) && IsBetween(futureDy, 1, 2.5f) && futureDx < maxDx
            && Start(info.aiRangedAtk);

    /// <summary>A move that the opponent's hits don't stop.</summary>
    protected bool UseArmorMove(int minRoll, int maxRoll, float minDy, float maxDy, float minDx, float maxDx) =>
        IsRollBetween(minRoll, maxRoll) && IsBetween(futureDy, minDy, maxDy) && IsBetween(futureDx, minDx, maxDx) && StartIfReady(info.aiArmor);

    /// <summary>A special move that is allowed for ten seconds of every thirty.</summary>
    protected bool UsePeriodicSpecial(int move) =>
        Global.gameFrame % 1500 < 500 && IsRollBetween(71, HighestRoll) && IsBetween(futureDx, 2.5f, 6) && Start(move);

    // ---- Where a projectile will be ----

    protected bool WillBallHit(float minDx, float maxDx, float maxChestDy) =>
        ball != null && IsBetween(futureBallDx, minDx, maxDx) && Math.Abs(futureBallDy - 0.7f) < maxChestDy;

    protected bool HopBallFromLowerFoeEarly(int maxRoll = 69) =>
        foe.groundPos.y < me.groundPos.y && IsRollBetween(0, maxRoll) && WillBallHit(-1, 3, 0.5f) && Start(AI_JUMPNEUTRAL);

    protected bool HopCloseBallEarly(int maxRoll = 19, float maxDx = 2.5f) => IsRollBetween(0, maxRoll) && WillBallHit(-1, maxDx, 1) && Start(AI_JUMPNEUTRAL);
    protected bool HopBallEarly(int maxRoll = 34, float minDx = -1, float maxDx = 3) =>
        IsRollBetween(20, maxRoll) && WillBallHit(minDx, maxDx, 1) && Start(AI_JUMPFWD);

    /// <summary>Crouches under a projectile, and whenever the opponent is near.</summary>
    protected bool DuckBall()
    {
        Duck(80, closeDx: 3);
        if (me.aiDuck && isThreatenedFromAbove) FightServices.App.Log("ai duck ball");
        return false;
    }

    protected bool SlideBelowBall(float maxDy = 2) =>
        foe.isShootBall() && Math.Abs(dy) < maxDy && Math.Abs(futureBallDy) < 0.5f && IsRollBetween(40, 70) && foe.stateFrame <= 24 && dx < 4.5f
            && StartIfReady(info.aiSlide);

    protected bool SlipPastCloseBallEarly(float maxDx = 2.5f) =>
        ball != null && IsRollBetween(61, HighestRoll) && Math.Abs(futureBallDy) < 2 && futureBallDx < maxDx && StartIfReady(info.aiBallPasserClose);

    /// <summary>The same for a projectile that is already at the fighter's height.</summary>
    protected bool SlipPastLevelBall() =>
        ball != null && IsRollBetween(41, 60) && ballDy < 2 && IsBetween(futureBallDx, 1.5f, 3.5f) && StartIfReady(info.aiBallPasserFar);

    protected bool SlipPastFarBallEarly(int minRoll = 41) =>
        ball != null && IsRollBetween(minRoll, 70) && Math.Abs(futureBallDy) < 2 && futureBallDx < 3.5f && StartIfReady(info.aiBallPasserFar);

    // ---- The fighter's own projectiles ----

    /// <summary>Runs in behind a projectile of the fighter's own.</summary>
    protected bool FollowOwnBall() => IsRollBetween(31, 59) && futureDx < 5.5f && GetOwnBallDistance() < 5 && Start(AI_JUMPFWD);

    protected bool ShootAtGuard() => foe.state == ST_BLOCK && IsRollBetween(31, HighestRoll) && futureDx < 6 && StartIfReady(info.aiProjectile);

    /// <param name="minBallDistance">No other projectile may come nearer than this.</param>
    protected bool ShootFromAfar(int maxRoll = 29, float maxDx = 6, float minBallDistance = 2.5f) =>
        futureBallDx > minBallDistance && Shoot(0, maxRoll, 4, maxDx);
}
