using Strovia.Game.ui;

namespace Strovia.Tests.ui;

/// <summary>However long a computer takes for its pictures, a press does what the player meant by it.</summary>
public class PictureTests
{
    private readonly FakeInput input = new();
    private int presses, answers;
    private readonly Node panel;

    public PictureTests()
    {
        Kit screen = Kit.Screen("screen");
        screen.Button("button", 100, 100, 200, 60, () =>
        {
            presses++;
            panel!.Active = presses == 3;
            if (presses == 2) Selection.Current = screen.Button("next", 400, 100, 200, 60, () => presses++).node;
        });
        Kit over = screen.Group("panel");
        over.Node.Add<Modal>();
        over.Button("answer", 100, 100, 200, 60, () => answers++);
        panel = over.Node;
        panel.Active = false;
        World.Add(screen.Root);
        FakeInput.Frames(30);
    }

    [Theory]
    [InlineData(.016)]
    [InlineData(.1)]
    [InlineData(.6)]
    public void EachPressCountsOnceAndForWhatWasSeen(double picture)
    {
        input.KeyAfter(.7, World.StepSeconds, "N");
        input.KeyAfter(.7, picture, "N");
        input.KeyAfter(0, picture, "N");                        // made while the next button was still being drawn
        Assert.Equal(2, presses);
        Selection.Current = panel.Parent.Find("button");

        input.KeyAfter(.7, picture, "N");
        input.KeyAfter(0, picture, "N");                          // made while the panel was still being drawn
        Assert.Equal((3, 0), (presses, answers));

        input.KeyAfter(.7, picture, "N");
        Assert.Equal((3, 1), (presses, answers));
    }
}
