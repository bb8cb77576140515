using Strovia.Game;
using Strovia.Tests.ui;

namespace Strovia.Tests.economy;

public sealed class UpgradeTests : IDisposable
{
    private readonly Session session = new();

    public UpgradeTests()
    {
        GameTemplates.Register();
        Global.charList = ["Steve", "Shishima"];
        Global.itemList = [.. "Bat_0 Soda_1 Ring_2 Hat_0".Split(' ').Select(id => new Item(id) { dupeCount = 1 })];
    }

    public void Dispose()
    {
        Global.itemList = [];
        session.Dispose();
    }

    [Theory]
    [InlineData(1, 1, false, 14, 14, 13, 13)]
    [InlineData(2, 4, false, 22, 22, 19, 22)]
    [InlineData(7, 4, false, 22, 22, 22, 22)]
    [InlineData(1, 1, true, 22, 22, 22, 22)]
    public void CapsFollowTypeAndStars(int type, int stars, bool isCoop, params int[] caps)
    {
        Global.form = isCoop ? FightForm.Tour : FightForm.None;
        var info = new CharInfo("Steve", false) { type = type, starCount = stars };
        Assert.Equal(caps, Enumerable.Range(0, 4).Select(k => uiPopupUpgrade.CapOf(info, k)));
    }

    [Fact]
    public void PointsAreSpentAndBoughtBack()
    {
        uiPopupUpgrade.charID = "Steve";
        Global.coinsAdded = 1000;
        int coins = Global.coins;
        CharInfo steve = Global.getCharInfo("Steve");
        steve.lv = 2;
        var screen = World.Instantiate("uiPopupUpgrade")!.Get<uiPopupUpgrade>()!;
        World.RunStarts();
        int points = uiPopupUpgrade.GetStatLeft();
        for (int i = 0; i <= points; i++) screen.btnUpgrade(1);
        Assert.Equal((points, 0), (steve.stats[1], uiPopupUpgrade.GetStatLeft()));
        screen.btnReset();                                  // he has only just spent them
        Assert.Equal((0, coins), (steve.stats[1], Global.coins));
        screen.btnUpgrade(1);
        World.DestroyNow(screen.node);
        screen = World.Instantiate("uiPopupUpgrade")!.Get<uiPopupUpgrade>()!;
        World.RunStarts();
        screen.btnReset();
        Game.ui.uiPopup.BtnPopupYes();
        Assert.Equal((0, coins - 250), (steve.stats[1], Global.coins));
    }

    [Fact]
    public void WhoeverHammersOnGoesFromAFullAttributeToTheNext()
    {
        var input = new FakeInput();
        uiPopupUpgrade.charID = "Steve";
        CharInfo steve = Global.getCharInfo("Steve");
        (steve.lv, steve.stats[0]) = (16, uiPopupUpgrade.CapOf(steve, 0));
        steve.stats[1] = uiPopupUpgrade.CapOf(steve, 1) - 1;
        World.Instantiate("uiPopupUpgrade");
        FakeInput.Frames(40);
        Assert.Equal("btnUpgrade1", Selection.Current.Name);
        input.Key("N");
        FakeInput.Frames(40);
        Assert.Equal("btnUpgrade2", Selection.Current.Name);
    }

    [Fact]
    public void WhatWasPaidAndPutOnSurvivesAKill()
    {
        string folder = Directory.CreateTempSubdirectory("strovia").FullName;
        string file = Path.Combine(folder, "preferences.json");
        Services.Prefs = new FilePrefs(file);
        Global.My.gotServerWallet = true;
        Global.coinsAdded = 1000;
        uiPopupUpgrade.charID = "Steve";
        var upgrades = World.Instantiate("uiPopupUpgrade")!.Get<uiPopupUpgrade>()!;
        World.RunStarts();
        upgrades.btnBoost();
        Game.ui.uiPopup.BtnPopupYes();
        uiPopupItems.skinID = "Steve";
        var items = World.Instantiate("uiPopupItems")!.Get<uiPopupItems>()!;
        World.RunStarts();
        items.btnEquip();
        (int coins, string worn) = (Global.coins, CharInfo.GetEquipStr());

        session.Start(new FilePrefs(file));
        Global.loadRecord();
        Assert.Equal((10, coins, worn), (Global.getCharInfo("Steve").lv, Global.coins, Services.Prefs.Text(Global.Device.uid + ":equipList")));
        Assert.Contains("Steve,Bat_0", worn);
        Directory.Delete(folder, true);
    }

    [Theory]
    [InlineData(1, "Ring_2")]                           // one slot: the new pushes the old out
    [InlineData(10, "Soda_1 Ring_2")]
    [InlineData(20, "Bat_0 Soda_1 Ring_2")]
    public void SlotsOpenWithTheLevel(int level, string worn)
    {
        CharInfo steve = Global.getCharInfo("Steve");
        steve.lv = level;
        uiPopupItems.skinID = "Steve";
        var screen = World.Instantiate("uiPopupItems")!.Get<uiPopupItems>()!;
        World.RunStarts();
        foreach (string id in (string[])["Bat_0", "Soda_1", "Ring_2"])
        {
            screen.btnItem(Global.itemList.FindIndex(item => item.fullName == id));
            screen.btnEquip();
            screen.btnEquip();                          // there is only one of each
        }
        Assert.Equal(worn, string.Join(' ', steve.itemList.Where(item => item != null).Select(item => item.fullName)));
        screen.btnUnEquip();
        Assert.DoesNotContain(steve.itemList, item => item?.fullName == "Ring_2");
    }
}
