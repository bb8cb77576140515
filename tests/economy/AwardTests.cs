using Strovia.Game;

namespace Strovia.Tests.economy;

public sealed class AwardTests : IDisposable
{
    private readonly TestSession session = new();

    public AwardTests()
    {
        GameTemplates.Register();
        uiAchievements.currentCategory = "normal";
    }

    public void Dispose() => session.Dispose();

    private static uiAchievements OpenScreen()
    {
        uiAchievements screen = World.Instantiate("uiAchievements")!.Get<uiAchievements>()!;
        World.StartNewComponents();
        return screen;
    }

    private static Node FindPart(uiAchievements screen, string path) => screen.node.Find("Canvas/iPhoneXScaling/" + path)!;
    private static string ReadTotalPoints(uiAchievements screen) => FindPart(screen, "txtPointsTotal").Get<Text>()!.Value;

    /// <summary>What was won on a higher difficulty counts for the lower ones, but not the other way round.</summary>
    [Fact]
    public void WonStagesUnlockAwards()
    {
        Global.unlockedStageID = [6, 4, 0, 0, 0, 0, 0];
        Award.EarnReachedAwards();
        Assert.True(Award.HasUnseenAwards);
        uiAchievements screen = OpenScreen();
        Assert.False(Award.HasUnseenAwards);
        Assert.False(screen.IsLocked(1));                       // McDoogle on stage 5
        Assert.True(screen.IsLocked(2));
        Assert.True(uiAchievements.IsLocked("hard", 0));
        Assert.StartsWith("20/", ReadTotalPoints(screen));
        Global.unlockedStageID[2] = 16;
        Award.EarnReachedAwards();
        Assert.All([("normal", 2), ("hard", 0), ("gamer", 0)], a => Assert.False(uiAchievements.IsLocked(a.Item1, a.Item2)));
        Assert.True(uiAchievements.IsLocked("hard", 1));
    }

    [Fact]
    public void ProgressUnlocksAwardOnlyWhileScreenIsOpen()
    {
        uiAchievements.UpdateAchievementProgress("normal", 7, 3, 3);
        Assert.True(uiAchievements.IsLocked("normal", 7));
        uiAchievements screen = OpenScreen();
        uiAchievements.UpdateAchievementProgress("normal", 7, 2, 3);
        Assert.True(screen.IsLocked(7));
        uiAchievements.UpdateAchievementProgress("normal", 7, 3, 3);
        Assert.False(screen.IsLocked(7));
        Assert.StartsWith("10/", ReadTotalPoints(screen));
    }

    [Fact]
    public void DetailsOfOneAwardAreShown()
    {
        uiAchievements screen = OpenScreen();
        FindPart(screen, "achieveLeft/normal/norm3/btnNormal3").Get<Button>()!.Click();
        Node detailViews = FindPart(screen, "achieveRight/normal");
        Assert.Equal(["norm3"], detailViews.Children.Where(n => n.Active).Select(n => n.Name));
        Assert.Equal(Rgba.Black, detailViews.Find("norm3/iconAnim/sprite")!.Get<Image>()!.Color);
        FindPart(screen, "btnHard").Get<Button>()!.Click();
        Assert.False(detailViews.Active);
        Assert.Equal(["hard0"], FindPart(screen, "achieveRight/hard").Children.Where(n => n.Active).Select(n => n.Name));
    }

    [Theory]
    [InlineData("norm 7", "50 points", 50)]
    [InlineData("normal7", "50", 0)]
    [InlineData("norm7", "plenty", 0)]
    public void TotalCountsOnlyCellsWithNameAndPoints(string name, string pointsText, int expectedPoints)
    {
        uiAchievements screen = OpenScreen();
        int ReadMaxPoints() => int.Parse(ReadTotalPoints(screen).Split('/')[1]);
        int oldMaxPoints = ReadMaxPoints();
        var cell = new Node(name, FindPart(screen, "achieveLeft/normal"));
        new Node("txtPoints", cell).Add(new Text { Value = pointsText });
        screen.CalculateTotalPoints();
        Assert.Equal(oldMaxPoints + expectedPoints, ReadMaxPoints());
    }
}
