using Strovia.Game.frontend;
using Strovia.Game.match;
using Strovia.Tests.match;
using Strovia.Tests.ui;

namespace Strovia.Tests.frontend;

public sealed class CharacterOverlayTests : IDisposable
{
    private readonly IMatchServices before = Outside.Match;

    public void Dispose()
    {
        FightSetup.End();
        World.Reset();
        Outside.Match = before;
    }

    [Fact]
    public void SomebodyBecomesAnotherFighterInTheMiddleOfAFight()
    {
        World.Reset();
        Outside.Match = new RecordedOutside();
        new FightSetup(FightForm.Story, 2, "Steve").Start();
        for (int i = 0; i < 400; i++) World.Step();
        Player steve = GameObj.fighterList.OfType<Player>().First(f => f.teamID == 1);
        string[] others = [.. GameObj.fighterList.Where(f => f != steve).Select(f => f.node.Name)];

        uiCharSmall.setChar("nobody", "Joe");
        Assert.Equal("charSteve", steve.node.Name);
        uiCharSmall.setChar(steve.objectID, "Joe");
        for (int i = 0; i < 50; i++) World.Step();
        Assert.True(World.Exists(steve));
        Assert.Equal(("charJoe", "Joe", "charJoe"), (steve.node.Name, steve.info.name, steve.objVisual.Name));
        Assert.Equal(others, GameObj.fighterList.Where(f => f != steve).Select(f => f.node.Name));
    }

    [Fact]
    public void TheOverlayLeavesWhenItIsThere()
    {
        _ = new FakeInput();
        uiCharSelect.Destroy();
        Node overlay = World.Add(new Node("uiCharSelect"));
        overlay.Add<uiCharSelect>();
        FakeInput.Frames();
        uiCharSelect.Destroy();
        FakeInput.Frames();
        Assert.False(World.Exists(overlay));
        uiCharSelect.Destroy();
        Assert.Null(uiCharSelect.Instance);
    }
}
