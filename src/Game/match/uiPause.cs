namespace Strovia.Game.match;

/// <summary>A break in the fight with the moves of the player's fighter. Alone he stops time; a match between people goes on below.</summary>
public sealed class uiPause : Component
{
    private const int NoJumpSteps = 5;
    private const double RefreshSeconds = 2;

    public static uiPause? instance;

    public static ref int blockJumpFrame => ref Global.Match.blockJumpFrame;

    internal static readonly (string Term, string Text)[] moves =
        [("X", "txtX"), ("Y", "txtY"), ("UpA", "txtUpA"), ("Super", "txtSuper"), ("JumpX", "txtJumpX"), ("JumpY", "txtJumpY"), ("JumpSuper", "txtJumpS")];

    private readonly PingHistory pings = new();
    /// <summary>Places of the rows of jumps, from above.</summary>
    private (Vec2 Text, Vec2 Hint)[] jumps = [];

    public static bool isShowing() => Exists(instance) && instance.node.ActiveInTree;

    public override void OnCreate()
    {
        instance = this;
        jumps = [PlaceOf("JumpX"), PlaceOf("JumpY"), PlaceOf("JumpS")];
    }

    public override void OnStart() => Every(this, RefreshSeconds, RefreshSeconds, UpdateDisplay);

    public override void OnEnable()
    {
        Common.PlayForcedSound("sfxPause");
        UpdateDisplay();
        if (!Global.isMulti) TimeScale = 0;
    }

    /// <summary>However the break ends, time goes on.</summary>
    public override void OnDisable()
    {
        if (TimeScale == 0) TimeScale = 1;
    }

    public void btnResume()
    {
        blockJumpFrame = Common.frameCount + NoJumpSteps;
        Common.PlayForcedSound("sfxClick1");
        node.Active = false;
        uiFrameManager.UpdateTimeScale();
    }

    /// <summary>The way out. The fight behind the curtain stands still.</summary>
    public void btnQuit()
    {
        Common.PlayForcedSound("sfxBack1");
        TimeScale = 1;
        CountQuit();
        if (!Global.isMulti) uiFrameManager.isPlaying = false;
        UIGame.instance?.btnBack();
    }

    private static void CountQuit()
    {
        string name = UIGame.StageEvent("quit");
        Dictionary<string, object> data = UIGame.StageCounts();
        data["quitCount"] = UIGame.CountUp(name + "_quitCount");
        Global.LogAnalytics("level_quit", data);
        Global.LogAnalytics(name, data);
    }

    // ---- What it shows ----

    public void UpdateDisplay()
    {
        Show("online", Global.isMulti);
        Show("fighter", !Global.isMulti);
        Show("txtWarning", Global.isArcade);
        node.SetSiblingIndex(int.MaxValue);
        RepairTeams();
        string fighter = CharInfo.BaseName(ShownFighter() ?? "");
        if (fighter == "") return;
        ShowMoves(fighter);
        if (!Global.isStory && !Global.isArcade) ShowRoom();
    }

    /// <summary>A player without a team plays with the first of his fighters.</summary>
    private static void RepairTeams()
    {
        if (Global.charList.Count == 0) return;
        if (Global.teamListStory.Count == 0) Global.teamListStory.Add(Global.charList[0]);
        if (Global.teamListGame[1].Count == 0) Global.teamListGame[1].Add(Global.charList[0]);
    }

    private static string? ShownFighter()
    {
        if (Global.isMulti && Exists(Player.GetMyPlayer())) return Player.GetMyPlayer().info.name;
        if (!Global.isMulti && Exists(Player.plrList[0])) return Player.plrList[0].info.name;
        if (Global.isCoop || Global.isPVP) return Global.teamListPVP[0, 0];
        return Global.isStory && Global.teamListStory.Count > 0 ? Global.teamListStory[0] : null;
    }

    private void ShowMoves(string fighter)
    {
        CharInfo info = Global.getCharInfo(fighter);
        node.Part<Figure>("fighter").Id = fighter;
        string own = fighter.ToLowerInvariant();
        foreach (Node logo in node.Part("uiCharLogo").Children) logo.Active = logo.Name == own;
        foreach ((string term, string text) in moves) node.SetText("skills/" + text, Services.Locale.Text($"char{fighter}{term}"));
        int row = 0;
        foreach ((string move, bool isThere) in new[] { ("JumpX", info.hasJumpX), ("JumpY", info.hasJumpY), ("JumpS", info.hasJumpSuper) })
            ShowJump(move, isThere, jumps[isThere ? row++ : row]);
    }

    private (Vec2, Vec2) PlaceOf(string move) =>
        (node.Part<Rect>("skills/txt" + move).Position, node.Part<Rect>("skills/uiHint" + move).Position);

    private void ShowJump(string move, bool isThere, (Vec2 Text, Vec2 Hint) place)
    {
        foreach ((string path, Vec2 at) in new[] { ("skills/txt" + move, place.Text), ("skills/uiHint" + move, place.Hint) })
        {
            node.Part(path).Active = isThere;
            node.Part<Rect>(path).Position = at;
        }
    }

    private void ShowRoom()
    {
        Show("online/txtRollback", !Global.isAsync);
        Show("online/txtAsync", Global.isAsync);
        if (HLFusionNetwork.runner is not { } room) return;
        Services.Log.Line("Current Connection Type: " + room.ConnectionType);
        Show("online/txtServer", room.ConnectionType == "Relayed");
        Show("online/txtDirect", room.ConnectionType == "Direct");
        Show("online/txtHost2", room.ConnectionType is not ("Relayed" or "Direct"));
        pings.Measure(room);
        node.SetText("online/txtPlayersList", string.Concat(room.ActivePlayers.Select(id => LineOf(id))));
        node.SetText("online/barlatency/txtlatency", PingHistory.Milliseconds(room, Global.GetPhotonPlrID()) + " ms");
    }

    private string LineOf(int player)
    {
        int ping = pings.Average(player);
        return $"{Multi.getName(player)}({Multi.getElo(player)}) {(ping == 0 ? Multi.getPingSync(player) : ping)}ms \n";
    }

    private void Show(string path, bool isOn) => node.Part(path).Active = isOn;
}
