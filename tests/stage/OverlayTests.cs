using Strovia.Game.match;
using Strovia.Game.stage;
using Strovia.Tests.fight;

namespace Strovia.Tests.Stage;

/// <summary>What is seen on fighters besides their figure, with the view that shows it.</summary>
public class OverlayTests : IDisposable
{
    private readonly Pit pit = new();
    private readonly IFightView before = Outside.View;

    public OverlayTests() => Outside.View = new FightView();

    public void Dispose() => Outside.View = before;

    [Fact]
    public void AMachineShowsItsDentsFromTheNextFallOnAndIsMendedForTheNextRound()
    {
        Player rusty = pit.Add("Rusty", 2, 1);
        Figure figure = rusty.objVisual.Get<Figure>();
        Fall(0.6f);
        Assert.Equal("", figure.Form);
        Fall(0.4f);
        Assert.Equal("dents1", figure.Form);
        Fall(0.2f);
        Assert.Equal("dents2", figure.Form);
        rusty.Reset();
        Assert.Equal("", figure.Form);

        void Fall(float health)
        {
            rusty.hp = rusty.maxHP * health;
            rusty.hurtVel = new(0.05f, 0.1f);
            rusty.setState(GameObj.ST_FALL);
            pit.Until(rusty, rusty.defaultState);
        }
    }
}
