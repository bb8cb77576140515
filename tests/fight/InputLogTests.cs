namespace Strovia.Tests.fight;

public class InputLogTests
{
    private readonly TestArena arena = new();

    [Fact]
    public void EventsApplyOnTheirFrameInTheOrderOfTheirArrival()
    {
        Player p = arena.Add("Steve", 1, -6);
        int frame = Global.gameFrame;
        p.ctrl.addInput(frame + 2, new InputEvent(FighterInput.btnX, frame + 2));
        p.ctrl.addInput(frame + 1, new InputEvent(FighterInput.btnX, frame + 1));
        p.ctrl.addInput(frame + 2, new InputEvent(FighterInput.btnX, -frame - 1));
        Assert.Equal((-1, -20), (p.ctrl.btnX, p.ctrl.GetBtnXFrame()));
        arena.Run(2);
        Assert.Equal(frame + 1, p.ctrl.btnX);
        arena.Run();
        Assert.Equal((-frame - 1, frame + 1), (p.ctrl.btnX, p.ctrl.GetBtnXFrame()));
    }

    [Fact]
    public void TheSameEventIsSentOnceAndAFullFrameTakesNoMore()
    {
        Player p = arena.Add("Steve", 1, -6);
        int frame = Global.gameFrame + 1;
        p.ctrl.addInput(frame, FighterInput.btnX, frame);
        p.ctrl.addInput(frame, FighterInput.btnX, frame);
        Assert.Equal(1, p.ctrl.inputs.GetEvents(frame).Length);
        for (int i = 0; i < 150; i++) p.ctrl.addInput(frame, new InputEvent(FighterInput.btnY, 1000 + i));
        Assert.Equal(100, p.ctrl.inputs.GetEvents(frame).Length);
        arena.Run(2);
        Assert.Equal(1098, p.ctrl.btnY);
        uiFrameManager.state = uiFrameManager.ST_KO;
        p.ctrl.addInput(frame + 9, FighterInput.btnX, frame + 9);
        Assert.Equal(0, p.ctrl.inputs.GetEvents(frame + 9).Length);
    }

    [Theory]
    [InlineData("btnQ 300")]
    [InlineData("btnA")]
    [InlineData("btnA x")]
    [InlineData("btnA 99999999999")]
    [InlineData("")]
    public void MalformedEventsAreRefused(string text) => Assert.False(InputEvent.TryParse(text, out _));

    [Fact]
    public void AFighterCreatedAnewKeepsHisLog()
    {
        Player p = arena.Add("Steve", 1, -6);
        int frame = Global.gameFrame + 5;
        p.ctrl.addInput(frame, new InputEvent(FighterInput.btnX, frame));
        string id = p.objectID;
        p.DestroyNow();
        Player recreated = arena.Add("Steve", 1, -6);
        Assert.Equal(id, recreated.objectID);
        arena.Run(5);
        Assert.Equal(frame, recreated.ctrl.btnX);
    }
}
