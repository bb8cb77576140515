namespace Strovia.Game.ai;

/// <summary>The Nameless attacks at every distance. On his own stage he floats now and then; see <see cref="NamelessFlight"/>.</summary>
public sealed class NamelessBrain : Brain
{
    protected override float CrawlStrideFactor => 0.5f;
    protected override float WalkStrideFactor => 1 / 1.1f;
    protected override float ChooseDistance(float groundHeightGap) =>
        groundHeightGap <= 0.5f ? 1.6f + Common.Rnd(2.4f, me) : base.ChooseDistance(groundHeightGap);

    protected override bool TryImmediateMove() =>
        Global.isStoryOrCoop() && NamelessFlight.CanFly(me) && Global.gameFrame % 2300 > 1500 && StartLocally(AI_NAMELESSFLOAT);

    protected override bool Decide() =>
        FollowUpHit()
        || PunishOpenings()
        || GrabUpClose(15)
        || PunishWhiff(25)
        || EvadeBallsEarly()
        || SlideBelowBall()
        || AnswerShotAtOnce()
        || SlipPastCloseBallEarly()
        || SlipPastFarBallEarly()
        || GoToFoesPlatform()
        || UseSuperOrGrab()
        || CounterAttack()
        || CounterDashOrLongReach(10)
        || Uppercut(30, minDy: 0.7f, maxDx: 2.5f)
        || UseAntiAir(maxDx: 3.5f)
        || JumpAtFoeAbove(minDx: 2, maxDx: 4.5f)
        || JumpUpAtFoeAbove(maxRoll: 69)
        || (IsSafeToAttack && (
            Poke(maxRoll: 32, maxDx: 3.1f)
            || UseFootsie(maxRoll: 33, minDx: 2.5f, maxDx: 3.5f)
            || UseMixup(maxRoll: 52)
            || UseRangedAttack(maxDx: 4.5f)
            || JumpCloser(maxRoll: 55, minDx: 3.5f, maxDx: 5)
            || JumpAwayAsRangedFighter(maxRoll: 50, maxDx: 6)
            || PokeFromAfar(minRoll: 71, maxDx: 3.8f)))
        || UseJumpSpecial(maxRoll: 19, maxDx: 4.5f)
        || DashFromMidRange(minRoll: 61, maxDx: 3.8f)
        || DashFromAfar(minRoll: 71, minDx: 3, maxDx: 5)
        || ShootHigh()
        || Shoot(minRoll: 71, minDx: 3, maxDx: 5)
        || DashAtRangedFoe()
        || ShootAtRangedFoe()
        || UseJumpSpecialOnRangedFoe(maxRoll: 52)
        || UseMixupOnRangedFoe();
}
