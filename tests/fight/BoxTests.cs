namespace Strovia.Tests.fight;

public class BoxTests
{
    public BoxTests() => Ring.Clear();

    /// <summary>State frames, out of the first 50, in which an attack on an open victim connects.</summary>
    private static int[] FramesOfHits(Action<GameObj> attack, Action<GameObj> body)
    {
        Player a = Ring.Fighter("p1", 1, -1), b = Ring.Fighter("e1", 2, 1);
        b.hurtBox[0].Hide();
        var hits = new List<int>();
        for (int f = 1; f <= 50; f++)
        {
            Global.gameFrame++;
            a.stateFrame = b.stateFrame = f;
            a.state = GameObj.ST_ATTACK;
            b.state = GameObj.ST_STAND;
            a.shakeFrame = b.shakeFrame = 0;
            (a.damage, b.hp, b.comboCount) = (1, 100, 0);
            a.hurtList.Clear();
            attack(a);
            body(b);
            Ring.Hits();
            if (b.hp < 100) hits.Add(f);
        }
        return [.. hits];
    }

    [Theory]
    [InlineData(5, 3, 0, new[] { 5, 6 })]
    [InlineData(5, 1, 0, new int[0])]           // a window of one frame never opens
    [InlineData(3, 5, 20, new[] { 3, 4, 5, 6, 23, 24, 25, 26, 43, 44, 45, 46 })]
    public void AWindowIsOpenOneFrameLessThanItSays(int start, int duration, int loop, int[] frames)
    {
        Assert.Equal(frames, FramesOfHits(
            a => FrameData.setHitBoxLoop(a, 0, 1, 6, 2, loop, start, duration),
            b => FrameData.setHurtBox(b, 0, 1, 1, 2)));
        Ring.Clear();
        Assert.Equal(frames, FramesOfHits(
            a => FrameData.setHitBox(a, 0, 1, 6, 2, -1),
            b => FrameData.setHurtBoxLoop(b, "hurtBox2", 0, 1, 1, 2, loop, start, duration)));
    }

    [Fact]
    public void HitStopKeepsAHitBoxActive()
    {
        Player a = Ring.Fighter("p1", 1, 0);
        FrameData.setHitBox(a, 0, 1, 1, 1, 2);
        a.state = GameObj.ST_ATTACK;
        for (a.shakeFrame = 5; a.shakeFrame > 0; a.shakeFrame--, Global.gameFrame++) Ring.Hits();
        Assert.True(a.hitBox[0].IsActive);
        for (int i = 0; i < 3; i++, Global.gameFrame++) Ring.Hits();
        Assert.False(a.hitBox[0].IsActive);
    }

    [Theory]
    [InlineData(1.9f, true)]                    // edges at 1.5 and 1.4
    [InlineData(2, false)]                      // edge on edge is no hit
    [InlineData(-1.9f, false)]                  // behind the attacker: the box is in front
    public void BoxesLieAheadAndGrowWithTheirOwner(float x, bool hits)
    {
        Player a = Ring.Fighter("p1", 1, 0), b = Ring.Fighter("e1", 2, x);
        a.scale = 0.5f;
        a.Face(true);
        a.state = GameObj.ST_ATTACK;
        FrameData.setHitBox(a, 2, 1, 2, 1, 1);
        Ring.Hits();
        Assert.Equal(hits, b.hp < 100);
    }

    [Fact]
    public void AMoveHitsEachOpponentOnce()
    {
        Player a = Ring.Fighter("p1", 1, -1), friend = Ring.Fighter("p2", 1, 0);
        Player foe = Ring.Fighter("e1", 2, 1), safe = Ring.Fighter("e2", 2, 1);
        safe.invFrame = Global.gameFrame + 1;
        a.Attack();
        FrameData.setHitBox(a, "hitBox2", 0, 1, 6, 2, 1);
        FrameData.setHurtBox(foe, "hurtBox2", 0, 1, 1, 2, 9);
        Ring.Hits();
        foe.stateFrame = 1;
        a.Attack();
        Ring.Hits();
        Assert.Equal((100, 90, 100), (friend.hp, foe.hp, safe.hp));
    }

    [Fact]
    public void AnAttackerThatEndsWithItsFirstHitStopsHitting()
    {
        Mortal a = Ring.Add(new Mortal(), "p1s5", 1, 0);
        Player near = Ring.Fighter("e1", 2, 1), next = Ring.Fighter("e2", 2, 1);
        a.Attack();
        Ring.Hits();
        Assert.Equal((90, 100), (near.hp, next.hp));
        Assert.DoesNotContain(HitBox.list, box => box.Owner == a);
    }

    private sealed class Mortal : GameObj
    {
        public override void onAttack(GameObj objHurt) => DestroyNow();
    }
}
