namespace Strovia.Tests.fight;

public class BoxTests
{
    public BoxTests() => BareArena.Reset();

    /// <summary>State frames, out of the first 50, in which an attack on an open victim connects.</summary>
    private static int[] FindHitFrames(Action<GameObj> placeHitBox, Action<GameObj> placeHurtBox)
    {
        Player attacker = BareArena.AddFighter("p1", 1, -1), victim = BareArena.AddFighter("e1", 2, 1);
        victim.hurtBox[0].Hide();
        var hitFrames = new List<int>();
        for (int stateFrame = 1; stateFrame <= 50; stateFrame++)
        {
            Global.gameFrame++;
            attacker.stateFrame = victim.stateFrame = stateFrame;
            attacker.state = GameObj.ST_ATTACK;
            victim.state = GameObj.ST_STAND;
            attacker.shakeFrame = victim.shakeFrame = 0;
            (attacker.damage, victim.hp, victim.comboCount) = (1, 100, 0);
            attacker.hurtList.Clear();
            placeHitBox(attacker);
            placeHurtBox(victim);
            BareArena.ResolveHits();
            if (victim.hp < 100) hitFrames.Add(stateFrame);
        }
        return [.. hitFrames];
    }

    [Theory]
    [InlineData(5, 3, 0, new[] { 5, 6 })]
    [InlineData(5, 1, 0, new int[0])]           // a window of one frame never opens
    [InlineData(3, 5, 20, new[] { 3, 4, 5, 6, 23, 24, 25, 26, 43, 44, 45, 46 })]
    public void ABoxIsActiveOneFrameLessThanItsDuration(int start, int duration, int loopFrames, int[] hitFrames)
    {
        Assert.Equal(hitFrames, FindHitFrames(
            a => FrameData.setHitBoxLoop(a, 0, 1, 6, 2, loopFrames, start, duration),
            b => FrameData.setHurtBox(b, 0, 1, 1, 2)));
        BareArena.Reset();
        Assert.Equal(hitFrames, FindHitFrames(
            a => FrameData.setHitBox(a, 0, 1, 6, 2, -1),
            b => FrameData.setHurtBoxLoop(b, "hurtBox2", 0, 1, 1, 2, loopFrames, start, duration)));
    }

    [Fact]
    public void HitStopKeepsAHitBoxActive()
    {
        Player attacker = BareArena.AddFighter("p1", 1, 0);
        FrameData.setHitBox(attacker, 0, 1, 1, 1, 2);
        attacker.state = GameObj.ST_ATTACK;
        for (attacker.shakeFrame = 5; attacker.shakeFrame > 0; attacker.shakeFrame--, Global.gameFrame++) BareArena.ResolveHits();
        Assert.True(attacker.hitBox[0].IsActive);
        for (int i = 0; i < 3; i++, Global.gameFrame++) BareArena.ResolveHits();
        Assert.False(attacker.hitBox[0].IsActive);
    }

    [Theory]
    [InlineData(1.9f, true)]                    // edges at 1.5 and 1.4
    [InlineData(2, false)]                      // edge on edge is no hit
    [InlineData(-1.9f, false)]                  // behind the attacker: the box is in front
    public void AHitBoxLiesAheadAndScalesWithItsOwner(float x, bool mustHit)
    {
        Player attacker = BareArena.AddFighter("p1", 1, 0), victim = BareArena.AddFighter("e1", 2, x);
        attacker.scale = 0.5f;
        attacker.SetFacingRight(true);
        attacker.state = GameObj.ST_ATTACK;
        FrameData.setHitBox(attacker, 2, 1, 2, 1, 1);
        BareArena.ResolveHits();
        Assert.Equal(mustHit, victim.hp < 100);
    }

    [Fact]
    public void AMoveHitsEachOpponentOnce()
    {
        Player attacker = BareArena.AddFighter("p1", 1, -1), friend = BareArena.AddFighter("p2", 1, 0);
        Player foe = BareArena.AddFighter("e1", 2, 1), invincibleFoe = BareArena.AddFighter("e2", 2, 1);
        invincibleFoe.invFrame = Global.gameFrame + 1;
        attacker.StartAttack();
        FrameData.setHitBox(attacker, "hitBox2", 0, 1, 6, 2, 1);
        FrameData.setHurtBox(foe, "hurtBox2", 0, 1, 1, 2, 9);
        BareArena.ResolveHits();
        foe.stateFrame = 1;
        attacker.StartAttack();
        BareArena.ResolveHits();
        Assert.Equal((100, 90, 100), (friend.hp, foe.hp, invincibleFoe.hp));
    }

    [Fact]
    public void AnAttackerDestroyedByItsFirstHitHitsNobodyElse()
    {
        SelfDestroyingObject attacker = BareArena.Add(new SelfDestroyingObject(), "p1s5", 1, 0);
        Player firstFoe = BareArena.AddFighter("e1", 2, 1), secondFoe = BareArena.AddFighter("e2", 2, 1);
        attacker.StartAttack();
        BareArena.ResolveHits();
        Assert.Equal((90, 100), (firstFoe.hp, secondFoe.hp));
        Assert.DoesNotContain(HitBox.list, box => box.Owner == attacker);
    }

    private sealed class SelfDestroyingObject : GameObj
    {
        public override void onAttack(GameObj objHurt) => DestroyNow();
    }
}
