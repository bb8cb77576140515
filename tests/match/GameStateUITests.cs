using static Strovia.Game.match.uiFrameManager;

namespace Strovia.Tests.match;

public sealed class GameStateUITests : IDisposable
{
    private Template originalTemplate;

    public void Dispose()
    {
        if (originalTemplate != null) Templates.Register(originalTemplate);
    }

    [Theory]
    [InlineData("readyFight", 256, ST_READY, 1, 0f)]
    [InlineData("readyFight", 256, ST_READY, 129, 0.5f)]
    [InlineData("readyFight", 256, ST_GAME, 1, null)]
    [InlineData("uiKO", 112, ST_KO, 59, null)]
    [InlineData("uiKO", 112, ST_KO, 60, 1 / 112f)]
    [InlineData("uiKO", 112, ST_KO, 171, 1f)]
    [InlineData("uiKO", 112, ST_KO, 172, null)]
    public void ABannersAnimationFollowsTheGameClock(string bannerName, int length, int matchState, int frame, float? expectedProgress)
    {
        Node hud = CreateHud(bannerName);
        (state, stateFrame, Global.gameFrame) = (matchState, frame, 1000 + frame);
        GameStateUI.spawn(bannerName, "clip", length, hud);
        GameStateUI.spawn(bannerName, "clip", length, hud);
        World.Step();
        Assert.Equal(expectedProgress, hud.Find(bannerName)?.Get<Animator>().Progress);
        Assert.Equal(expectedProgress == null ? 0 : 1, hud.Children.Count);
    }

    [Fact]
    public void ABannerVanishesWhenTheClockJumpsBeforeItsStart()
    {
        Node hud = CreateHud("uiKO");
        (state, stateFrame, Global.gameFrame) = (ST_KO, 70, 1000);
        GameStateUI.spawn("uiKO", "clip", 112, hud);
        Global.gameFrame = 980;
        World.Step();
        Assert.Empty(hud.Children);
    }

    private Node CreateHud(string bannerName)
    {
        World.Reset();
        originalTemplate = Templates.Find(bannerName);
        Templates.Register(bannerName, () =>
        {
            var node = new Node(bannerName);
            node.Add<Animator>();
            return node;
        });
        return World.Add(new Node("hud"));
    }
}
