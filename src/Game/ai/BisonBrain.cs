namespace Strovia.Game.ai;

/// <summary>Bison. As a boss he evades many hits and teleports below half his health; see <see cref="Teleport"/>.</summary>
public sealed class BisonBrain : Brain
{
    protected override float ChooseDistance(float groundHeightGap) =>
        groundHeightGap <= 0.5f ? 1.6f + Common.Rnd(2.4f, me) : base.ChooseDistance(groundHeightGap);
    protected override float CrawlStrideFactor => 0.5f;
    protected override float WalkStrideFactor => 1 / 1.1f;

    protected override bool TryOverrideFrame()
    {
        if (!IsPlanningFrame) return false;
        bool isLosing = Global.isStoryOrCoop() && me.teamID == 2 && (me.hp <= 0.5f * me.maxHP || Global.Match.isTourEndingShown);
        info.evadePercent = isLosing ? 40 : 0;
        return isLosing && Teleport.CanTeleport(me) && StartLocally(AI_BISONTELEPORT);
    }

    protected override bool Decide() =>
        FollowUpHit()
        || PunishOpenings()
        || GrabUpClose(15)
        || PunishGuard(25, AI_WHIFFGRAB)
        || PunishAfterWait(20, 20, AI_WHIFFGRAB)
        || PunishWhiff(25)
        || EvadeBallsEarly()
        || SlideBelowBall()
        || AnswerShotAtOnce()
        || SlipPastCloseBallEarly(maxDx: 3)
        || SlipPastFarBallEarly(minRoll: 36)
        || GoToFoesPlatform()
        || UseSuper(minRoll: 51, minDy: -0.8f, rangeTolerance: 1.5f)
        || Grab()
        || UseCommandGrab()
        || CounterAttack()
        || CounterIncomingAttackOrJump()
        || JumpAtFoeAbove(minDx: 2, maxDx: 4.5f)
        || JumpUpAtFoeAbove(maxRoll: 69)
        || (IsSafeToAttack && (
            Poke(maxRoll: 29, maxDx: 3.2f)
            || UseFootsie(maxRoll: 33, minDx: 2.5f, maxDx: 3.7f)
            || UseRangedAttack(maxRoll: 34, maxDx: 4.2f)
            || UseMixup(maxRoll: 52)
            || JumpCloser(maxRoll: 55, minDx: 3.5f, maxDx: 5)
            || JumpAwayAsRangedFighter(maxRoll: 50, maxDx: 6)
            || PokeFromAfar(minRoll: 71, maxDx: 3.7f)))
        || UseJumpSpecial(maxRoll: 29, maxDx: 5)
        || DashFromMidRange(minRoll: 0, maxRoll: 39, minDx: 1.8f, maxDx: 5)
        || DashFromAfar(minRoll: 71, maxDx: 6)
        || ShootHigh()
        || Shoot(minRoll: 0, maxRoll: 39, minDx: 3, maxDx: 5.5f)
        || DashAtRangedFoe()
        || ShootAtRangedFoe()
        || UseJumpSpecialOnRangedFoe(maxRoll: 65)
        || UseMixupOnRangedFoe();
}
