namespace Strovia.Game.ai;

/// <summary>
/// Rungs that many ladders have one after the other, with the same numbers, from the top of a ladder to its end. A brain that does one
/// of them in another way lists them all itself.
/// </summary>
public partial class Brain
{
    /// <summary>Goes for an opponent who lies, has missed, or jumps up right beside him.</summary>
    protected bool PunishOpenings() =>
        HurtTargetSetup(50)
        || WhiffPunish(35)
        || RisingJumpPunish(10, AI_WHIFFGRAB);

    /// <summary>Walks up to one who can't defend himself, and low when something flies. The ladder goes on.</summary>
    protected bool ApproachCarefully() =>
        ApproachVulnerable()
        || Duck(highestStep: AnyHeight);

    // ---- Projectiles ----

    /// <param name="to">Highest roll for a hop ahead over one that is still a few steps away.</param>
    protected bool HopOverBalls(int to = 34) =>
        BallHopLowTarget()
        || BallHopClose()
        || BallHop(to);

    /// <summary>Crouches below a projectile or hops over it, by where it will be.</summary>
    protected bool EvadeBallsEarly() =>
        DuckBall()
        || ForeseenHopLowTarget()
        || ForeseenHopClose()
        || ForeseenHop();

    /// <summary>Slides below the shot, or jumps over it at whoever shoots or is about to.</summary>
    protected bool GetPastShooter() =>
        Slide()
        || ShotJump()
        || ShotJumpRangedTarget();

    /// <summary>Jumps at the shooter as long as he has hardly begun, or strikes the shot away.</summary>
    protected bool AnswerShotAtOnce() =>
        ShotJump(to: 65, until: 9)
        || ShotJumpRangedTarget()
        || BallWiper();

    /// <summary>Nothing that is shot at him stops him: he goes over it, below it, or strikes it away.</summary>
    protected bool AdvanceThroughFire() =>
        ForeseenHop(near: 1)
        || Slide(far: 3)
        || ShotJump(to: 70, limit: 5)
        || ShotJumpRangedTarget()
        || BallWiper(from: 8);

    protected bool StrikeOrPassBalls() =>
        BallWiper()
        || BallPasserClose()
        || BallPasserFar();

    /// <summary>Passes through a projectile that has just been shot, or that is about to arrive.</summary>
    protected bool PassBallsInTime() =>
        (foe.stateFrame < 20 && ForeseenPasserClose(far: 2))
        || PasserFarInTime();

    // ---- Face to face ----

    /// <summary>Goes where his opponent stands. The decision ends here until they are on one level.</summary>
    protected bool MeetOnOneLevel() =>
        PlatformChoice()
        || IsOutOfReach();

    protected bool SuperOrGrab() =>
        Super()
        || Grab()
        || CommandGrab();

    /// <summary>Stops whoever dashes in or comes from above.</summary>
    protected bool StopDashOrJump() =>
        CounterDash(10)
        || Uppercut(20, far: 2)
        || AntiAir(far: 3.5f);

    // ---- Attacks for those who are at ease ----

    protected bool AttackFromMidRange() =>
        Footsie(to: 30, far: 3.5f)
        || MidMixup(to: 40, far: 4)
        || RangedAttack(far: 4.5f);

    /// <summary>Jumps at his opponent, or away from him if he fights from afar himself.</summary>
    protected bool JumpInOrAway() =>
        ApproachJump(to: 50, far: 4)
        || RangedRetreatJump(to: 50, far: 6);

    // ---- Special moves ----

    protected bool JumpOrDashIn() =>
        JumpSpecial()
        || MidDash(far: 3.5f)
        || FarDash(far: 4.5f);

    /// <summary>Shoots high: from afar, or right after a low shot.</summary>
    protected bool ShootHigh() =>
        ProjectileHigh()
        || ProjectileRepeat();

    /// <summary>Gets at those who fight from afar: with a dash, a shot, a jump or a trick.</summary>
    protected bool ReachRangedFighters() =>
        RangedMidDash()
        || RangedProjectile()
        || RangedJumpSpecial()
        || RangedMidMixup();
}
