using Strovia.Game;

namespace Strovia.Tests.economy;

public sealed class StarterTests : IDisposable
{
    private readonly Session session = new();

    public StarterTests() => GameTemplates.Register();

    public void Dispose() => session.Dispose();

    /// <summary>Pick, press OK, wait for the curtain: both belong to the player, also after a restart, and the story begins.</summary>
    [Fact]
    public void ANewPlayerGetsHisPickAndAPartner()
    {
        var partners = new HashSet<string>();
        for (int i = 0; i < 150; i++)
        {
            IPrefs device = new MemoryPrefs();
            session.Start(device);
            uiCharPick pick = World.Instantiate("uiCharPick")!.Get<uiCharPick>()!;
            World.RunStarts();
            pick.btnChar("Steve");
            pick.btnOK();
            for (int frame = 0; frame < (i == 0 ? 710 : 3); frame++) World.Frame(1 / 60.0);
            Assert.NotEqual("Steve", uiCharPick.draftCharID);
            partners.Add(uiCharPick.draftCharID);
            if (i > 0) continue;
            Assert.Equal(["Steve", uiCharPick.draftCharID], Global.charList);
            string partner = uiCharPick.draftCharID;
            session.Start(device);
            Global.loadRecord();
            Assert.Equal(["Steve", partner], Global.teamListStory);
        }
        Assert.Equal(8, partners.Count);
    }

    /// <summary>Redoz has four stars, as many as a newcomer's team may have.</summary>
    [Fact]
    public void WhoDoesNotFitStaysOnTheBench()
    {
        session.Start(new MemoryPrefs());
        (Global.charList, Global.teamListStory) = (["Redoz"], ["Redoz"]);
        uiCharPick pick = World.Instantiate("uiCharPick")!.Get<uiCharPick>()!;
        World.RunStarts();
        pick.btnOK();
        for (int frame = 0; frame < 320; frame++) World.Frame(1 / 60.0);
        Assert.Equal(["Redoz"], Global.teamListStory);
        Assert.Contains(uiCharPick.draftCharID, Global.charList);
    }

    /// <summary>Who hires somebody before his first fight may still pick him: he stands in the team once, and the partner beside him.</summary>
    [Fact]
    public void WhoWasHiredBeforeIsInTheTeamOnce()
    {
        session.Start(new MemoryPrefs());
        (Global.charList, Global.teamListStory) = (["Shishima"], ["Shishima"]);
        uiCharPick pick = World.Instantiate("uiCharPick")!.Get<uiCharPick>()!;
        World.RunStarts();
        pick.btnChar("Shishima");
        pick.btnOK();
        for (int frame = 0; frame < 320; frame++) World.Frame(1 / 60.0);
        Assert.Equal(["Shishima", uiCharPick.draftCharID], Global.teamListStory);
    }

    /// <summary>Nobody sees an empty card race by: the draft waits for its pictures, and shows no other.</summary>
    [Fact]
    public void ADraftWaitsForItsPictures()
    {
        session.Start(new MemoryPrefs());
        uiCharDraft.SetDraftList("rareDraft4");
        (uiCharDraft.draftCharID, uiCharDraft.drafted) = ("Redoz", true);
        Node draft = World.Instantiate("uiCharDraft")!;
        World.RunStarts();
        Image shown = draft.InChildren<DraftStage>().Single().node.Part<Image>("screenChar");
        Image[] cards = [.. draft.InChildren<Image>().Where(image => image.node.Parent?.Name == "deck")];
        cards[^1].IsMissing = true;
        for (int frame = 0; frame < 60; frame++) World.Frame(1 / 60.0);
        Assert.False(shown.node.Active);
        cards[^1].IsMissing = false;
        HashSet<string> seen = [];
        for (int frame = 0; frame < 200; frame++)
        {
            World.Frame(1 / 60.0);
            if (shown.node.Active) seen.Add(shown.Sprite!.Name);
        }
        Assert.InRange(seen.Count, 10, cards.Length);
        Assert.Subset(cards.Select(card => card.Sprite!.Name).ToHashSet(), seen);
    }

    [Fact]
    public void NobodyIsDrawnWhoIsNotInTheDraft()
    {
        Assert.Contains(uiCharDraft.GetLocalDraft("winDraft1"), (string[])["Joe", "Scarlett", "Rusty", "Simon", "Gladius", "Executor", "RatKing",
            "Clementine", "Jennifer", "Willow", "Araknis", "Pauline", "Otus"]);
        uiCharDraft.SetDraftList("rareDraft4");
        Assert.Equal(33, uiCharDraft.list.Count);
        Assert.True(uiCharDraft.list.Contains("Vovad") && uiCharDraft.list.Contains("Zivid"));     // who advertises a draft can be drawn in it
        Assert.All(uiCharDraft.list, id => Assert.True(Global.getCharCost(id) > 0));
    }
}
