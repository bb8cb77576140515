/*
 * Clicks OK on a freshly instantiated type chart, then checks that both the object and the static
 * reference to it are gone.
 */
using Strovia.Game;
using Strovia.Game.frontend;

namespace Strovia.Tests.ui;

public class TypesScreenTests
{
    [Fact]
    public void OkClosesTheTypeChart()
    {
        GameTemplates.Register();
        _ = new FakeInput();
        Node chart = World.Instantiate("uiTypes")!;
        FakeInput.RunFrames(2);
        Assert.True(World.Exists(uiTypes.instance));
        chart.Find("Canvas/iPhoneXScaling/btnOK")!.Get<Button>()!.Click();
        // Closing need not be immediate: it passes if finished within these 60 frames.
        FakeInput.RunFrames(60);
        Assert.False(World.Exists(chart));
        Assert.Null(uiTypes.instance);
    }
}
