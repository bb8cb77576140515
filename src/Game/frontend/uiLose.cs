namespace Strovia.Game.frontend;

/// <summary>After a lost story fight: what was earned all the same, and another try.</summary>
public sealed class uiLose : FightResult
{
    private const int FightersForATeam = 3, AnnouncerLines = 13;
    private const float CloudAhead = 20;

    public static uiLose? Instance => Open<uiLose>();
    public static ref int loseCountLocal => ref Global.My.losses;

    public static Node Build()
    {
        Kit kit = Build<uiLose>("hallLost", SkinKind.Rain, "podiumLost", Tones.Ice);
        kit.Image("cloud", 640 + CloudAhead - 95, 100, 190, 140, Kit.StudioSheet, "cloud");
        uiLose screen = kit.Root.Part<uiLose>();
        Advice.Build(kit, 20, 112, 296, 104, isAfterLoss: true);
        Kit right = kit.Right;
        right.Button("btnDraft", 932, 642, 318, 60, screen.btnDraft, Tones.Magic, size: 25, icon: "gift");
        right.Button("btnStart", 936, 572, 318, 60, screen.btnStart, size: 25, icon: "people").node.Add(new HLCheckButtonPress { PressBack = true });
        right.Button("btnRematch", 942, 434, 318, 112, screen.btnRematch, Tones.Go, size: 46, icon: "fist").node.Add<HLSetFocus>();
        return kit.Root;
    }

    protected override string Clip => "lose";

    /// <summary>The first, sixth, eleventh loss in a row: somebody offers help.</summary>
    public static bool OffersBoosts =>
        loseCountLocal % 5 == 1 || (uiBoost.lastPickedBoost && (loseCountLocal > 0 || Global.My.hasPaidForBoost));

    public override void OnStart()
    {
        Common.PlayMusic("bgmWinLose");
        if (!Global.Match.wasClose) Area.SetText("txtHeader", Kit.Say("uiLose/txtHeaderFar"));
        int line = Common.Rnd(AnnouncerLines);
        Common.PlaySound("announcerLose" + (Global.Match.wasClose ? line : Math.Max(line, 1)));      // the first says that it was close
        Global.coinsEarn = Global.getFinalEarn();
        hadPoints = [.. Global.teamListGame[1].Where(HasPoints)];       // those that this fight brings couldn't have been spent in it
        CollectXP();
        Services.Log.Line($"xpgain={xpGain}");
        starGain = Global.addAcctXP(xpGain);
        Global.addCoin((int)Global.coinsEarn);
        UpdateDisplay();
        Part<Advice>("advice").OwnTip = Reason();
        PrepareArena(Global.GetMapID());                    // for another try
        Global.saveRecord(true);
        Rect cloud = Area.Part<Rect>("cloud");
        cloud.Position = new(CaptainX + CloudAhead, cloud.Position.y);
        log();
    }

    private string[] hadPoints = [];

    private static bool HasPoints(string fighter) => uiPopupUpgrade.GetStatLeft(Global.getCharInfo(fighter)) > 0;

    /// <summary>He comes back from the upgrades, and may have done what was advised.</summary>
    public override void OnEnable()
    {
        if (!xpDistributed) return;
        Part<Advice>("advice").OwnTip = Reason();
        Part<Advice>("advice").ShowNext();
    }

    /// <summary>Whoever goes on losing reads one reason after the other, then a tip for all.</summary>
    private string? Reason()
    {
        string[] reasons = [.. Reasons()];
        return reasons.ElementAtOrDefault(Math.Max(0, loseCountLocal - 1) % (reasons.Length + 1));
    }

    /// <summary>What the fight was lost by, the plainest first.</summary>
    private IEnumerable<string> Reasons()
    {
        StageInfo stage = Global.currentStageInfo;
        List<string> team = Global.teamListGame[1];
        if (Global.Match.wasLate) yield return Kit.Say("lostByTime", stage.time);
        if (stage is { charStar: 0, charType: 0 } && stage.Fighting > Global.teamListStory.Count && OnBench() is { } other)
            yield return Kit.Say("lostByRoom", TextDB.GetDisplayName(other));
        if (Array.Find(hadPoints, HasPoints) is { } fighter) yield return Kit.Say("tipPoints", TextDB.GetDisplayName(fighter));
        int own = team.Count > 0 ? Global.getCharInfo(team[0]).type : 0;
        int foe = stage.enemyList.Select(static id => Global.getCharInfo(id).type).FirstOrDefault(foe => GameObj.GetTypeAdvantage(foe, own) > 1.1f);
        if (foe > 0) yield return Kit.Say("lostByType", TextDB.GetTypeDisplayName(foe), TextDB.GetTypeDisplayName(own));
    }

    /// <summary>Somebody who waits although there are stars for him.</summary>
    private static string? OnBench() => Global.charList.Find(static id => !uiTeamSelect.containsChar(id, Global.teamListStory)
        && Global.getCharInfo(id).starCount <= Global.GetStarMax() - Global.GetStarCount());

    public void btnRematch()
    {
        Common.PlaySound("sfxStart");
        if (OffersBoosts) uiFade.fadeAndLoad("uiBoost", node);
        else uiFade.fadeAndLoad("uiGame", "stage" + Global.GetMapID(), node, null, null, null);
    }

    public void btnStart()
    {
        Common.PlaySound("sfxClick1");
        bool hasChoice = Global.charList.Count >= FightersForATeam;
        if (hasChoice) uiTeamSelect.backTo = "uiTeamStart";
        uiFade.fadeAndLoad(hasChoice ? "uiTeamSelect" : "uiTeamStart", node);
    }

    public void btnDraft()
    {
        uiTeamPreDraft.backTo = "uiTeamSelect";
        uiTeamSelect.backTo = "uiTeamStart";
        Leave("uiTeamPreDraft");
    }

    public override void OnDestroy()
    {
        Global.coinsEarn = 0;
        Global.gemsEarn = 0;
        Global.saveRecord(true);
    }

    private static void log()
    {
        string stage = $"diff{Global.diffID}_stageID{Global.stageID}", won = "level_win_" + stage, lost = "level_failed_" + stage;
        int losses = Services.Prefs.Int(lost + "_loseCount") + 1;
        Services.Prefs.Set(lost + "_loseCount", losses);
        var counts = new Dictionary<string, object> { ["loseCount"] = losses, ["winCount"] = Services.Prefs.Int(won + "_winCount") };
        Global.LogAnalytics("level_failed", counts);
        Global.LogAnalytics(lost, counts);
    }
}
