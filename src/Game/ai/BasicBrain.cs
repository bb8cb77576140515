namespace Strovia.Game.ai;

/// <summary>The default brain, shared by half of the roster. The default parameters of the rules (Brain.Rules.cs) are its own.</summary>
public sealed class BasicBrain : Brain
{
    /// <summary>Some opponents of the story begin with their strongest move.</summary>
    protected override bool TryImmediateMove()
    {
        if (!Global.isStoryOrCoop() || !me.ownerIDSelf() || me.teamID != 2) return false;
        if (me.Script is { UsesSuperAtOnce: true } && me.chargeS >= 1) return Start(ST_SUPER);
        return Common.Rnd(100, me) < 40 && StartIfReady(info.aiBomb);
    }

    protected override bool Decide() =>
        AmbushDownedFoe()
        || GrabVulnerableFoe()
        || PunishVulnerableFoe()
        || Duck()
        || EvadeGrab()
        || HopBall()
        || HopBallFromLowerFoe()
        || HopCloseBall()
        || SlipPastShooter()
        || StrikeOrSlipPastBalls()
        || GoToFoesPlatform()
        || UseSuperOrGrab()
        || CounterAttack()
        || CounterDashOrLongReach()
        || Uppercut()
        || UseAntiAir()
        || JumpUpAtFoeAbove()
        || (IsSafeToAttack && (
            Poke()
            || UseFootsie()
            || UseMixup()
            || UseRangedAttack()
            || JumpCloser()
            || JumpAwayAsRangedFighter()
            || PokeFromAfar()))
        || UseJumpSpecial()
        || DashFromMidRange()
        || DashFromAfar()
        || ShootHigh()
        || Shoot()
        || AttackRangedFoe();
}
