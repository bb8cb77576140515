namespace Strovia.Game.match;

/// <summary>
/// Runs the match: rounds, knock-outs, results. Everything is static, since there is one match at a time, and depends only on
/// game frames, the random table and these fields, so that a frame can be run again.
/// </summary>
public partial class uiFrameManager : Component
{
    public const int ST_READY = 2, ST_GAME = 3, ST_KO = 4, ST_TIMEOVER = 5, ST_PVPOVER = 6, ST_CHALLENGER = 7;

    public static uiFrameManager instance;

    /// <summary>One of the states above; 0 before the first.</summary>
    public static int state;
    /// <summary>Game frames in this state; 1 on the first.</summary>
    public static int stateFrame;
    /// <summary>
    /// A counter for each team, 1 and 2. Versus: fighters knocked out. Arcade: rounds lost. Story and coop: place in the team
    /// list of the last fighter brought in.
    /// </summary>
    public static int[] pvpSpawnNo = new int[3];
    /// <summary>Number of the arcade round, for its banner.</summary>
    public static int roundNo = 1;
    /// <summary>Last game frame on which a knock-out may not be declared.</summary>
    public static int blockKOFrame;
    public static bool isSuperKO;
    /// <summary>Team that won the last decided round or match.</summary>
    public static int winTeamID;
    /// <summary>Television sets that still appear in this round.</summary>
    public static int tvCount;
    /// <summary>The fighter of team 1 that spoke at the start of the round.</summary>
    public static string firstCharID = "";
    /// <summary>Tells the rounds under this fight screen apart. A jump back in time brings the old number back.</summary>
    public static int roundKey;

    /// <summary>Team that a challenger joins.</summary>
    public static int nextTeamID;
    /// <summary>Team of the local player in a versus match.</summary>
    public static int pvpTeamID;
    /// <summary>Someone left or arrives: no checkpoints until the next match.</summary>
    public static bool interuptMatch;
    /// <summary>Engine step at which joining players are told about the match; -99 = none.</summary>
    public static int sendGameStatusFrame = -99;

    /// <summary>False while the match is stopped for a look at single frames.</summary>
    public static bool isPlaying = true;
    public static int endReplayFrame;
    /// <summary>A checkpoint is being applied, or frames run again.</summary>
    public static bool isRollback;
    /// <summary>A checkpoint of the host is being adopted.</summary>
    public static bool isSnapshot;
    /// <summary>Frame of the snapshot that a player joining a running match starts from; -1 = none.</summary>
    public static int rollbackFrame = -1;

    /// <summary>Effects under the arena: light of a super knock-out, curtain at the end.</summary>
    public static Node objKO, objFade;

    // For a look at the running match in a debugger.
    public int stateDisplay, stateFrameDisplay, gameFrameDisplay;

    public override int StepOrder => 10;

    public override void OnCreate()
    {
        if (Global.isCoop)
        {
            MultiScore.coinEarned = 0;
            MultiScore.resetScore();
        }
        if (!Global.isMulti) pvpSpawnNo[1] = pvpSpawnNo[2] = 0;
        Global.gameFrame = -1;
        instance = this;
        uiContinue.isContinue = false;
        roundNo = 1;
        roundKey = 1;
        picturedRound = bankedRound = namedRound = 0;
        endReplayFrame = state = stateFrame = 0;
        isPlaying = true;
        UpdateTimeScale();
        ChooseMissingFighters();
        if (!Global.isHost()) return;                       // the host's state arrives later
        if (Global.isPVP) { BeginVersusRoom(); return; }
        if (Global.isStoryOrCoop()) CountFirstFighters();
        setState(ST_READY);
    }

    public override void OnDestroy()
    {
        MovingPlatform.list.Clear();
        pvpSpawnNo[1] = pvpSpawnNo[2] = 0;
        Global.waitingListPVP.Clear();
        uiBoost.clearBoosts();
        GameObj.objectMap.Clear();
        HitBox.list.Clear();
        HurtBox.list.Clear();
        for (int team = 1; team <= 2; team++)
            for (int i = 0; i < 3; i++) Global.teamListPVP[team, i] = "";
        ResetMatch(true);
        Destroy(uiTeamSelectPVP.Instance?.node);
        Destroy(GameCamera.instance?.node);
    }

    /// <summary>One engine step: no, one or two game frames, then the camera and what the room has to hear.</summary>
    public override void OnStep()
    {
        FrameData.updateOnly = false;
        (stateDisplay, stateFrameDisplay, gameFrameDisplay) = (state, stateFrame, Global.gameFrame);
        if (Global.gameFrame < 0 && (!Global.isMulti || Global.isCoop)) Global.gameFrame = 0;
        if (isPlaying) RunGameFrames();
        if (Exists(CameraArea.instance)) CameraArea.instance.doFrame();
        Outside.Hud.Show("btnPlay", !isPlaying);
        Outside.Hud.Show("btnStop", isPlaying);
        TellRoom();
    }

    /// <summary>A clock that differs from the host's is corrected by one game frame at a time, every fifth step.</summary>
    private static void RunGameFrames()
    {
        bool mayCorrect = Global.isMulti && Common.frameCount % 5 == 1;
        if (mayCorrect && Global.riftCorrect < 0) Global.riftCorrect++;
        else doFrame();
        if (!mayCorrect || Global.riftCorrect <= 0) return;
        RunStarts();
        doFrame();
        Global.riftCorrect--;
    }

    private static void TellRoom()
    {
        if ((Common.frameCount - Global.myJoinFrame) % 50 == 1 && !Global.isHost()) Multi.sendRift();
        if ((state == ST_KO && Global.isCoop && stateFrame >= 600) || state == ST_PVPOVER) sendGameStatusFrame = Common.frameCount + 2;
        if (Common.frameCount % 500 == 1 && Player.GetMyPlayer() is { } me && Exists(me))
            Multi.sendCmd(-1, $"setBadge {me.objectID} {Global.getBadgeAuto()} {Uri.EscapeDataString(Global.playerName)}");
        if (Common.frameCount == sendGameStatusFrame && Exists(Multi.instance)) Multi.instance.sendGameStatus();
    }
}
