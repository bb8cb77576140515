namespace Strovia.Game.ai;

/// <summary>
/// Groups of rules that many brains have in a row, with the same numbers, from the first rule to the last. A brain that does one of them
/// differently lists them all itself.
/// </summary>
public partial class Brain
{
    /// <summary>Attacks an opponent who lies on the ground, has missed, or jumps up close by.</summary>
    protected bool PunishOpenings() =>
        AmbushDownedFoe(50)
        || PunishVulnerableFoe(35)
        || PunishRisingJump(10, AI_WHIFFGRAB);

    /// <summary>Walks up to an opponent who can't defend himself, crouching if something flies. The next rule is tried.</summary>
    protected bool ApproachCarefully() =>
        ApproachVulnerableFoe()
        || Duck(maxGroundHeightGap: AnyGroundHeightGap);

    // ---- Projectiles ----

    /// <param name="maxRoll">Highest roll for jumping forward over a projectile that is still a few steps away.</param>
    protected bool HopOverBalls(int maxRoll = 34) =>
        HopBallFromLowerFoe()
        || HopCloseBall()
        || HopBall(maxRoll);

    /// <summary>Crouches under a projectile or hops over it, by its predicted position.</summary>
    protected bool EvadeBallsEarly() =>
        DuckBall()
        || HopBallFromLowerFoeEarly()
        || HopCloseBallEarly()
        || HopBallEarly();

    /// <summary>Slides under the shot, or jumps over it at an opponent who shoots or is about to.</summary>
    protected bool SlipPastShooter() =>
        SlideBelowShot()
        || JumpOverShot()
        || JumpAtRangedFoe();

    /// <summary>Jumps at an opponent who has only just begun to shoot, or strikes the shot away.</summary>
    protected bool AnswerShotAtOnce() =>
        JumpOverShot(maxRoll: 65, maxShotFrame: 9)
        || JumpAtRangedFoe()
        || StrikeBallAway();

    /// <summary>Keeps advancing under fire: jumps over the projectile, slides under it, or strikes it away.</summary>
    protected bool AdvanceUnderFire() =>
        HopBallEarly(minDx: 1)
        || SlideBelowShot(maxDx: 3)
        || JumpOverShot(maxRoll: 70, doubleJumpDistance: 5)
        || JumpAtRangedFoe()
        || StrikeBallAway(minRoll: 8);

    protected bool StrikeOrSlipPastBalls() =>
        StrikeBallAway()
        || SlipPastCloseBall()
        || SlipPastFarBall();

    /// <summary>Passes through a projectile that has just been shot, or that is about to arrive.</summary>
    protected bool SlipPastBallsInTime() =>
        (foe.stateFrame < 20 && SlipPastCloseBallEarly(maxDx: 2))
        || SlipPastLevelBall();

    // ---- Face to face ----

    /// <summary>Goes to the opponent's level. The decision ends here until both stand at the same height.</summary>
    protected bool GoToFoesPlatform() =>
        ChoosePlatform()
        || IsFoeOutOfReach();

    protected bool UseSuperOrGrab() =>
        UseSuper()
        || Grab()
        || UseCommandGrab();

    /// <summary>Stops an opponent who dashes in or comes from above.</summary>
    protected bool CounterIncomingAttackOrJump() =>
        CounterDashOrLongReach(10)
        || Uppercut(20, maxDx: 2)
        || UseAntiAir(maxDx: 3.5f);

    // ---- Attacks while nothing threatens the fighter ----

    protected bool AttackFromMidRange() =>
        UseFootsie(maxRoll: 30, maxDx: 3.5f)
        || UseMixup(maxRoll: 40, maxDx: 4)
        || UseRangedAttack(maxDx: 4.5f);

    /// <summary>Jumps at the opponent. A ranged fighter jumps away.</summary>
    protected bool JumpInOrAway() =>
        JumpCloser(maxRoll: 50, maxDx: 4)
        || JumpAwayAsRangedFighter(maxRoll: 50, maxDx: 6);

    // ---- Special moves ----

    protected bool JumpOrDashIn() =>
        UseJumpSpecial()
        || DashFromMidRange(maxDx: 3.5f)
        || DashFromAfar(maxDx: 4.5f);

    /// <summary>Shoots high: from afar, or right after a low shot.</summary>
    protected bool ShootHigh() =>
        ShootHighFromAfar()
        || ShootHighAfterShot();

    /// <summary>Gets at a ranged fighter: with a dash, a shot, a jump or a trick.</summary>
    protected bool AttackRangedFoe() =>
        DashAtRangedFoe()
        || ShootAtRangedFoe()
        || UseJumpSpecialOnRangedFoe()
        || UseMixupOnRangedFoe();
}
