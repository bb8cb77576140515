namespace Strovia.Tests.fight;

public class GrabTests
{
    private readonly TestArena arena = new();

    private (Player Grabber, Player Victim) PlaceFightersInReach()
    {
        Player grabber = arena.Add("Steve", 1, -0.4f), victim = arena.Add("Hammer", 2, 0.4f);
        grabber.info.aiCmdGrab = victim.info.aiCmdGrab = 0;
        victim.info.type = grabber.info.type;                // no advantage for either
        grabber.info.hasPregrab = true;
        arena.Run(20);                                       // past the grab protection of fighters who have just entered
        return (grabber, victim);
    }

    [Fact]
    public void AGrabHoldsHurtsAndThrows()
    {
        (Player grabber, Player victim) = PlaceFightersInReach();
        arena.Press(grabber, 1, "kRight", "btnA");
        Assert.Equal(ST_PREGRAB, grabber.state);
        arena.RunUntil(grabber, ST_GRAB, 10);
        Assert.Equal((ST_GRABBED, victim, grabber), (victim.state, grabber.objGrabbed, victim.objGrabber));
        arena.Run(10);
        Assert.True(victim.Position.y > 0, "The victim isn't lifted.");
        arena.RunUntil(victim, ST_VICTIMFLY);
        Assert.Null(grabber.objGrabbed);
        Assert.True(victim.hp < victim.maxHP);
        arena.RunUntil(victim, ST_LAND);
        arena.RunUntil(victim, ST_STAND);
        arena.RunUntil(grabber, ST_STAND);
    }

    [Theory]
    [InlineData("kRight", true)]
    [InlineData("kLeft", false)]
    public void TheQueenThrowsInTheHeldDirection(string key, bool isAhead)
    {
        Player queen = arena.Add("Queen", 1, -0.4f), victim = arena.Add("Hammer", 2, 0.4f);
        arena.Run(20);
        arena.Hold(queen, key);
        arena.Press(queen, 2, "btnA");
        arena.RunUntil(victim, ST_VICTIMFLY);
        Assert.Equal(isAhead, victim.vel.x > 0);
    }

    [Theory]
    [InlineData(0.5f, 100, ST_LAND)]
    [InlineData(0.5f, 0, ST_DIE)]
    [InlineData(1.6f, 100, ST_VICTIMFLY)]
    public void AVictimIsPutDownWhereThereIsGround(float height, float hp, int state)
    {
        (Player grabber, Player victim) = PlaceFightersInReach();
        arena.Press(grabber, 1, "kRight", "btnA");
        arena.RunUntil(grabber, ST_GRAB, 10);
        (victim.Position, victim.hp) = (new(5, height), hp);
        grabber.releaseVictimLand();
        Assert.Equal((state, height > 1 ? height : 0), (victim.state, victim.Position.y));
        Assert.Null(grabber.objGrabbed);
    }

    [Fact]
    public void ATimelyPressBreaksTheGrab()
    {
        (Player grabber, Player victim) = PlaceFightersInReach();
        arena.Press(grabber, 1, "kRight", "btnA");
        while (grabber.state == ST_PREGRAB) arena.Run();
        arena.Press(victim, 1, "btnA");
        Assert.Equal((ST_GRABTECH, ST_GRABTECH), (grabber.state, victim.state));
        Assert.Null(grabber.objGrabbed);
        Assert.Equal(victim.maxHP, victim.hp);
        arena.RunUntil(victim, ST_STAND);
    }

    /// <summary>The press begins an attack, which comes too late to hit but still breaks the grab.</summary>
    [Theory]
    [InlineData(2, ST_GRABTECH)]
    [InlineData(3, ST_GRABTECH)]
    [InlineData(4, ST_GRABBED)]
    public void APressUpToThreeFramesBeforeTheGrabBreaksIt(int framesBefore, int state)
    {
        (Player grabber, Player victim) = PlaceFightersInReach();
        grabber.invFrame = Global.gameFrame + 20;
        arena.Press(victim, 1, "btnA");
        arena.Run(framesBefore - 2);
        arena.Press(grabber, 1, "kRight", "btnA");
        Assert.Equal((ST_PREGRAB, ST_ATTACK), (grabber.state, victim.state));
        arena.Run();
        Assert.Equal(ST_GRABBED, victim.state);
        arena.Run();
        Assert.Equal(state, victim.state);
    }

    [Fact]
    public void AVictimWhoseGrabberIsGoneIsFree()
    {
        (Player grabber, Player victim) = PlaceFightersInReach();
        arena.Press(grabber, 1, "kRight", "btnA");
        arena.RunUntil(grabber, ST_GRAB, 10);
        arena.Run(8);
        grabber.DestroyNow();
        arena.Run(2);
        Assert.NotEqual(ST_GRABBED, victim.state);
        arena.RunUntil(victim, ST_STAND);
    }

    [Theory]
    [InlineData(0, 10)]
    [InlineData(1, 5)]
    public void BlowsOfAThrowDoHalfDamageInACombo(int comboCount, float damage)
    {
        (Player grabber, Player victim) = PlaceFightersInReach();
        (grabber.objGrabbed, victim.comboCount, grabber.prevState) = (victim, comboCount, ST_PREGRAB);
        grabber.deductVictim(1);
        Assert.Equal(victim.maxHP - damage, victim.hp);
        Assert.Equal(comboCount == 0 ? 0 : comboCount + 1, victim.comboCount);
        Game.fight.FrameData.updateOnly = true;
        grabber.punchVictim(1);
        Game.fight.FrameData.updateOnly = false;
        Assert.Equal(victim.maxHP - damage, victim.hp);
    }
}
