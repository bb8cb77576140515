namespace Strovia.Game.ai;

/// <summary>Obsidion. As an opponent of the late story he evades hits and teleports below half his health; see <see cref="Teleport"/>.</summary>
public sealed class ObsidionBrain : Brain
{
    private const int FirstTeleportStage = 50;

    protected override float ChooseDistance(float groundHeightGap) =>
        groundHeightGap <= 0.5f ? 1.6f + Common.Rnd(2.4f, me) : base.ChooseDistance(groundHeightGap);
    protected override float CrawlStrideFactor => 0.5f;
    protected override float WalkStrideFactor => 1 / 1.1f;

    protected override bool TryOverrideFrame()
    {
        if (!IsPlanningFrame || !Global.isStoryOrCoop() || Global.stageID < FirstTeleportStage || me.teamID != 2 || me.hp > 0.5f * me.maxHP) return false;
        info.evadePercent = 30;
        return Teleport.CanTeleport(me) && StartLocally(AI_BISONTELEPORT);
    }

    protected override bool Decide() =>
        FollowUpHit()
        || PunishOpenings()
        || GrabUpClose(15)
        || PunishGuard(20, AI_WHIFFGRAB)
        || PunishAfterWait(20, 20, AI_WHIFFGRAB)
        || PunishWhiff(25)
        || EvadeBallsEarly()
        || SlideBelowBall()
        || AnswerShotAtOnce()
        || SlipPastCloseBallEarly()
        || SlipPastFarBallEarly()
        || GoToFoesPlatform()
        || UseSuperOrGrab()
        || CounterAttack(maxDx: 2.4f)
        || CounterDashOrLongReach()
        || Uppercut(30, maxDx: 2.2f)
        || UseAntiAir(maxDx: 3.5f)
        || JumpAtFoeAbove(minDx: 2, maxDx: 4.5f)
        || JumpUpAtFoeAbove(maxRoll: 69)
        || (IsSafeToAttack && (
            Poke(maxRoll: 34, maxDx: 3.6f)
            || UseFootsie(minDx: 2.5f, maxDx: 4.5f)
            || UseMixup(maxRoll: 55, maxDx: 4.7f)
            || UseRangedAttack(maxDx: 4.5f)
            || JumpCloser(maxRoll: 55, minDx: 3.5f, maxDx: 5)
            || JumpAwayAsRangedFighter(maxRoll: 50, maxDx: 6)
            || PokeFromAfar(minRoll: 71, maxDx: 3.8f)))
        || UseJumpSpecial(maxRoll: 19, maxDx: 4.5f)
        || DashFromMidRange(minRoll: 61, maxDx: 4.2f)
        || DashFromAfar(minRoll: 71, minDx: 3, maxDx: 5)
        || ShootHigh()
        || Shoot(minRoll: 66, minDx: 3, maxDx: 5)
        || DashAtRangedFoe()
        || ShootAtRangedFoe()
        || UseJumpSpecialOnRangedFoe(maxRoll: 52)
        || UseMixupOnRangedFoe(maxRoll: 65);
}
