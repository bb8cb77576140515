namespace Strovia.Tests.core;

public class RandomTableTests
{
    public RandomTableTests()
    {
        World.Reset();
        Global.mode = GameMode.None;
        Global.gameFrame = 0;
    }

    [Fact]
    public void TheRandomTableNeverChanges()
    {
        Assert.Equal([0.72, 0.85, 0.05, 0.81, 0.64, 0.06, 0.79, 0.97, 0.46, 0.58, 0.06, 0.05], Common.rndList[..12]);
        Assert.Equal([0.60, 0.56, 0.58, 0.78, 0.46, 0.09, 0.18, 0.43, 0.13, 0.14], Common.rndList[^10..]);
        Assert.Equal([130, 359, 366, 402, 430, 725, 830, 842, 899], Enumerable.Range(0, 1000).Where(i => Common.rndList[i] == 0));
        Assert.Equal([91, 106, 104, 92, 93, 111, 101, 89, 103, 110],
            Common.rndList.GroupBy(v => (int)(v * 10 + 1e-9)).OrderBy(g => g.Key).Select(g => g.Count()));
        Assert.Equal(499.36, Common.rndList.Sum(), 6);
    }

    [Theory]
    [InlineData(0.29, 100, 28, 29)]
    [InlineData(0.57, 100, 56, 57)]
    [InlineData(0.58, 100, 57, 58)]
    [InlineData(0.58, 50, 28, 29)]
    public void RndOfAnObjectFixesRoundingErrorsUnlessMatchIsRelaxed(double entry, int range, int uncorrected, int corrected)
    {
        int index = Array.IndexOf(Common.rndList, entry);
        Common.setRndID(index - 1);
        Assert.Equal(uncorrected, Common.Rnd(range));
        Assert.Equal(corrected, Common.Rnd(range, new TestObject { rndID = index }));
        Global.mode = GameMode.Tour;
        Assert.Equal(uncorrected, Common.Rnd(range, new TestObject { rndID = index - 1 }));
    }

    [Fact]
    public void TheGlobalRandomCursorWrapsAround()
    {
        Common.setRndID(999);
        Assert.Equal(72, Common.Rnd(100));
        Assert.Equal(0, Common.Rnd(0));
        Assert.Equal(1, Common.rndID);
    }

    [Fact]
    public void AnObjectDrawsTheSameNumberWithinAFrame()
    {
        var thing = new TestObject { rndID = -3 };
        Assert.Equal(8.1f, Common.Rnd(10f, thing));
        Assert.Equal(8.1f, Common.Rnd(10f, thing));
        Assert.Equal(3, thing.rndID);
        Global.gameFrame = 1;
        Assert.Equal(6.4f, Common.Rnd(10f, thing));
        Assert.Equal(0.6f, Common.Rnd(10f, thing, 1));
    }

    [Theory]
    [InlineData(998, 5, 999, 4)]
    [InlineData(-5, 0, 6, 6)]
    [InlineData(int.MaxValue, 0, 352, 352)]                // any number from a damaged or hostile message still leads to an entry
    [InlineData(int.MinValue, 0, 353, 353)]
    public void AsynchronousDrawsMoveTheObjectsCursor(int cursor, int offset, int cursorAfter, int drawnIndex)
    {
        Global.mode = GameMode.Tour;
        var thing = new TestObject { rndID = cursor };
        Assert.Equal((float)Common.rndList[drawnIndex] * 10, Common.Rnd(10f, thing, offset));
        Assert.Equal(cursorAfter, thing.rndID);
    }

    [Fact]
    public void TheGeneratorIsDeterministic()
    {
        Common.rng = new Rng(7);
        int[] firstDraws = [.. Enumerable.Range(0, 2000).Select(_ => Common.RndReal(10))];
        Common.rng = new Rng(7);
        Assert.Equal(firstDraws, Enumerable.Range(0, 2000).Select(_ => Common.RndReal(10)));
        Assert.All(firstDraws.GroupBy(v => v), g => Assert.InRange(g.Count(), 140, 260));
        Assert.Equal(10, firstDraws.Distinct().Count());
    }

    private sealed class TestObject : GameObj;
}

public class GroundQueryTests
{
    public GroundQueryTests()
    {
        World.Reset();
        StageGeometry.Current = new StageGeometry();
        StageGeometry.Current.AddSolid("floor", -10, -1, 10, 0.0015f);
        StageGeometry.Current.AddSolid("wall", 8, 0, 10, 5);
    }

    [Fact]
    public void GroundPositionsAreRoundedAndMissesReturnTheRaysEnd()
    {
        Assert.Equal(new Vec3(1234 * 0.001f, 0.002f), Common.getGroundPos(new(1.2345f, 3), 10));
        Assert.Equal(new Vec3(1.2345f, 2), Common.getGroundPos(new(1.2345f, 3), 1));
        Assert.Equal(new Vec3(1.2345f, 4), Common.getGroundPos(new(1.2345f, 3), -1));
    }

    [Fact]
    public void WithoutAWallTheDistanceIsTheMaximum()
    {
        Assert.Equal(7, Common.getWallDist(new(1, 2), new(3, 0)));
        Assert.Equal(50, Common.getWallDist(new(1, 2), new(-1, 0)));
        Assert.Equal(12, Common.getWallDist(new(1, 2), new(0, 0), Common.layerMask, 12));
        Assert.Equal(new Vec3(8, 2), Common.getWallPos(new(1, 2), new(2, 0), Common.layerMask, 12));
        Assert.Equal(new Vec3(-23, 2), Common.getWallPos(new(1, 2), new(-2, 0), Common.layerMask, 12));
    }
}

public class SoundTests : IDisposable
{
    private readonly SoundLog soundLog = new();

    public SoundTests()
    {
        World.Reset();
        Global.hasSound = Global.hasMusic = true;
        Global.rootRoom = new Node("stage1");
        Global.gameFrame = 10;
        Common.soundMap.Clear();
        Common.frameCount = Common.blockExplodeSound = Common.blockSoundFrame = 0;
        Common.oldMusicURL = "";
    }

    public void Dispose()
    {
        soundLog.Dispose();
        Global.rootRoom = null;
        Global.gameFrame = -1;
    }

    [Fact]
    public void OneVariantOfAnEffectPlaysPerGameFrame()
    {
        foreach (string name in (string[])["sfxClick1", "sfxClick2", "charAprilGrab0", "charAprilGrab1", "hit21", "hit", "hit12"]) Common.PlayForcedSound(name);
        Assert.Equal("sfxClick1 charAprilGrab0 charAprilGrab1 hit21 hit12", soundLog.PlayedNamesText);
        Global.gameFrame = 11;
        Common.PlaySound("sfxClick3");
        Global.gameFrame = 10;                              // simulated again after a rollback
        Common.PlaySound("sfxClick3");
        Assert.EndsWith("hit12 sfxClick3", soundLog.PlayedNamesText);
        World.TimeScale = 0;                                // paused: every press clicks
        for (int i = 0; i < 2; i++) Common.PlaySound("sfxBack1");
        Assert.EndsWith("sfxClick3 sfxBack1 sfxBack1", soundLog.PlayedNamesText);
    }

    [Fact]
    public void MenuSoundsRepeatInConsecutiveFramesAndExplosionsDont()
    {
        Global.gameFrame = -1;
        for (int i = 0; i < 3; i++, Common.frameCount++)
        {
            Common.PlaySound("click");
            Common.PlayExplodeSound("boom");
        }
        Assert.Equal("click boom click click boom", soundLog.PlayedNamesText);
    }

    [Fact]
    public void ARunningTrackIsNotStartedAgain()
    {
        Common.PlayMusic("bgmTitle");
        Common.PlayMusic("bgmtitle");
        Common.StopMusic();
        Common.PlayMusic("bgmTitle");
        Assert.Equal("bgmtitle bgmtitle", soundLog.PlayedNamesText);
    }
}
