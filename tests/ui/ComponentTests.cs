using Strovia.Game.ui;

namespace Strovia.Tests.ui;

public class ComponentTests
{
    [Fact]
    public void TheWaitingSignStaysUntilItsLastOwnerIsDone()
    {
        _ = new FakeInput();
        uiLoading.showLoading("sync");
        uiLoading.showLoading("sync");
        uiLoading.showLoading("useGems");
        uiLoading.hideLoading("sync");
        Assert.True(World.Exists(uiLoading.instance));
        uiLoading.hideLoading("useGems");
        uiLoading.showLoading("getDraft");
        FakeInput.Frames();
        Assert.True(World.Exists(uiLoading.instance), "asked for again in the same step");
        uiLoading.hideLoading("getDraft");
        Assert.False(World.Exists(uiLoading.instance));
    }

    /// <summary>Signs of a pair that light up for a row which asks for A alone.</summary>
    [Theory]
    [InlineData(true, 1, 1, "X")]
    [InlineData(true, 2, 1, "A")]
    [InlineData(true, 3, 2, "X")]
    [InlineData(true, 1, 3, "")]
    [InlineData(false, 3, 1, "A")]
    public void SkillSignsFollowTheLayoutOfTheGamepad(bool showSkills, int layout, int order, string lit)
    {
        _ = new FakeInput();
        (Global.gamepadLayout, Global.gamepadABXYBAYX, Global.isGamepadNeutral) = (layout, order, false);
        var row = new Node("row");
        HLShowButton Sign(bool isABXY) => new Node("sign", row.Child(0)).Add(new HLShowButton { isABXY = isABXY, isSkills = showSkills });
        _ = new Node("group", row);
        HLShowButton lettered = Sign(true), neutral = Sign(false);
        row.Add(new btnHint { showBtnA = true, showSkills = showSkills });
        World.Add(row);
        FakeInput.Frames();
        Assert.Equal(lit, Lit(lettered));
        Assert.Equal("", Lit(neutral));
    }

    private static string Lit(HLShowButton s) =>
        (s.showBtnA ? "A" : "") + (s.showBtnB ? "B" : "") + (s.showBtnX ? "X" : "") + (s.showBtnY ? "Y" : "");

    [Fact]
    public void ShortcutsRestUnderAPopupAndHaveToBeHeldWhereAsked()
    {
        var input = new FakeInput(hasPad: true);
        int back = 0, held = 0;
        Kit kit = Kit.Screen("testShortcuts");
        kit.BackButton(() => back++);
        kit.Button("btnHold", 500, 300, 200, 60, () => held++).node.Add(new HLCheckButtonPress { PressX = true, requiredHoldTime = 1 });
        World.Add(kit.Root);
        FakeInput.Frames(2);

        input.Pad("BACK");
        input.Pad("BACK");
        Assert.Equal(1, back);
        FakeInput.Frames(20);
        uiPopup.ShowPopupOK("", "");
        FakeInput.Frames(2);
        input.Pad("BACK");
        FakeInput.Frames(20);
        Assert.Equal((1, false), (back, uiPopup.isShowing()));

        input.Hold("X", 40);
        Assert.Equal(0, held);
        input.Hold("X", 60);
        Assert.True(held > 0);
    }

    [Fact]
    public void AHintForBeginnersShowsThreeTimes()
    {
        _ = new FakeInput();
        for (int time = 1; time <= 5; time++)
        {
            Node hint = World.Add(new Node("hint"));
            hint.Add(new HLHidden { isHiddenWhenShownThreeTimes = true });
            FakeInput.Frames();
            Assert.Equal(time <= 3, hint.LocalScale.x > 0);
            World.DestroyNow(hint);
        }
    }

    [Fact]
    public void AButtonThatCannotBeUsedIsSteppedOver()
    {
        var input = new FakeInput();
        Kit kit = Kit.Screen("testColumn");
        Button[] column = [.. Enumerable.Range(0, 3).Select(i => kit.Button("b" + i, 500, 100 + i * 80, 200, 60))];
        column[1].Interactable = false;
        column[2].Up = column[1].node;
        World.Add(kit.Root);
        FakeInput.Frames(2);
        Selection.Current = column[2].node;
        input.Key("Up");
        Assert.Same(column[0].node, Selection.Current);
        input.Key("S");
        Assert.Same(column[2].node, Selection.Current);
    }
}
