using static Strovia.Game.match.uiFrameManager;

namespace Strovia.Tests.match;

public sealed class GameStateUITests : IDisposable
{
    private Template real;

    public void Dispose()
    {
        if (real != null) Templates.Register(real);
    }

    [Theory]
    [InlineData("readyFight", 256, ST_READY, 1, 0f)]
    [InlineData("readyFight", 256, ST_READY, 129, 0.5f)]
    [InlineData("readyFight", 256, ST_GAME, 1, null)]
    [InlineData("uiKO", 112, ST_KO, 59, null)]
    [InlineData("uiKO", 112, ST_KO, 60, 1 / 112f)]
    [InlineData("uiKO", 112, ST_KO, 171, 1f)]
    [InlineData("uiKO", 112, ST_KO, 172, null)]
    public void ABannerShowsWhatTheGameClockSays(string name, int length, int matchState, int frame, float? time)
    {
        Node hud = Hud(name);
        (state, stateFrame, Global.gameFrame) = (matchState, frame, 1000 + frame);
        GameStateUI.spawn(name, "clip", length, hud);
        GameStateUI.spawn(name, "clip", length, hud);
        World.Step();
        Assert.Equal(time, hud.Find(name)?.Get<Animator>().Time);
        Assert.Equal(time == null ? 0 : 1, hud.Children.Count);
    }

    [Fact]
    public void ABannerGoesWhenTheClockJumpsBeforeItsStart()
    {
        Node hud = Hud("uiKO");
        (state, stateFrame, Global.gameFrame) = (ST_KO, 70, 1000);
        GameStateUI.spawn("uiKO", "clip", 112, hud);
        Global.gameFrame = 980;
        World.Step();
        Assert.Empty(hud.Children);
    }

    private Node Hud(string banner)
    {
        World.Reset();
        real = Templates.Load(banner);
        Templates.Register(banner, () =>
        {
            var node = new Node(banner);
            node.Add<Animator>();
            return node;
        });
        return World.Add(new Node("hud"));
    }
}
