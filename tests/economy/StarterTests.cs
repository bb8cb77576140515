using Strovia.Game;

namespace Strovia.Tests.economy;

public sealed class StarterTests : IDisposable
{
    private readonly TestSession session = new();

    public StarterTests() => GameTemplates.Register();

    public void Dispose() => session.Dispose();

    /// <summary>Pick, press OK, wait for the curtain: both belong to the player, also after a restart, and the story begins.</summary>
    [Fact]
    public void NewPlayerGetsChosenFighterAndPartner()
    {
        var partners = new HashSet<string>();
        for (int i = 0; i < 150; i++)
        {
            IPrefs prefs = new MemoryPrefs();
            session.Restart(prefs);
            uiCharPick pickScreen = World.Instantiate("uiCharPick")!.Get<uiCharPick>()!;
            World.StartNewComponents();
            pickScreen.btnChar("Steve");
            pickScreen.btnOK();
            for (int frame = 0; frame < (i == 0 ? 710 : 3); frame++) World.RunFrame(1 / 60.0);
            Assert.NotEqual("Steve", uiCharPick.draftCharID);
            partners.Add(uiCharPick.draftCharID);
            if (i > 0) continue;
            Assert.Equal(["Steve", uiCharPick.draftCharID], Global.charList);
            string partner = uiCharPick.draftCharID;
            session.Restart(prefs);
            Global.loadRecord();
            Assert.Equal(["Steve", partner], Global.teamListStory);
        }
        Assert.Equal(8, partners.Count);
    }

    /// <summary>Redoz has four stars, as many as a newcomer's team may have.</summary>
    [Fact]
    public void FightersBeyondStarLimitStayOutOfTeam()
    {
        session.Restart(new MemoryPrefs());
        (Global.charList, Global.teamListStory) = (["Redoz"], ["Redoz"]);
        uiCharPick pickScreen = World.Instantiate("uiCharPick")!.Get<uiCharPick>()!;
        World.StartNewComponents();
        pickScreen.btnOK();
        for (int frame = 0; frame < 320; frame++) World.RunFrame(1 / 60.0);
        Assert.Equal(["Redoz"], Global.teamListStory);
        Assert.Contains(uiCharPick.draftCharID, Global.charList);
    }

    /// <summary>A fighter from an earlier draft can still be picked. The team then has this fighter once, and the partner.</summary>
    [Fact]
    public void ChosenFighterWhoWasOwnedBeforeIsInTeamOnce()
    {
        session.Restart(new MemoryPrefs());
        (Global.charList, Global.teamListStory) = (["Shishima"], ["Shishima"]);
        uiCharPick pickScreen = World.Instantiate("uiCharPick")!.Get<uiCharPick>()!;
        World.StartNewComponents();
        pickScreen.btnChar("Shishima");
        pickScreen.btnOK();
        for (int frame = 0; frame < 320; frame++) World.RunFrame(1 / 60.0);
        Assert.Equal(["Shishima", uiCharPick.draftCharID], Global.teamListStory);
    }

    /// <summary>The reveal begins when its pictures are painted, and shows no others.</summary>
    [Fact]
    public void DraftWaitsForItsPictures()
    {
        session.Restart(new MemoryPrefs());
        uiCharDraft.SetDraftList("rareDraft4");
        (uiCharDraft.draftCharID, uiCharDraft.drafted) = ("Redoz", true);
        Node draftScreen = World.Instantiate("uiCharDraft")!;
        World.StartNewComponents();
        Image shownFighter = draftScreen.GetInChildren<DraftReveal>().Single().node.Part<Image>("screenChar");
        Image[] cards = [.. draftScreen.GetInChildren<Image>().Where(image => image.node.Parent?.Name == "deck")];
        cards[^1].IsLoading = true;
        for (int frame = 0; frame < 60; frame++) World.RunFrame(1 / 60.0);
        Assert.False(shownFighter.node.Active);
        cards[^1].IsLoading = false;
        HashSet<string> shownSprites = [];
        for (int frame = 0; frame < 200; frame++)
        {
            World.RunFrame(1 / 60.0);
            if (shownFighter.node.Active) shownSprites.Add(shownFighter.Sprite!.Name);
        }
        Assert.InRange(shownSprites.Count, 10, cards.Length);
        Assert.Subset(cards.Select(card => card.Sprite!.Name).ToHashSet(), shownSprites);
    }

    [Fact]
    public void DraftOnlyBringsFightersOfItsPool()
    {
        Assert.Contains(uiCharDraft.GetLocalDraft("winDraft1"), (string[])["Joe", "Scarlett", "Rusty", "Simon", "Gladius", "Executor", "RatKing",
            "Clementine", "Jennifer", "Willow", "Araknis", "Pauline", "Otus"]);
        uiCharDraft.SetDraftList("rareDraft4");
        Assert.Equal(33, uiCharDraft.list.Count);
        Assert.True(uiCharDraft.list.Contains("Vovad") && uiCharDraft.list.Contains("Zivid"));     // fighters in its adverts can be drawn
        Assert.All(uiCharDraft.list, id => Assert.True(Global.getCharCost(id) > 0));
    }
}
