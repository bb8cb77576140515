namespace Strovia.Game.match;

public partial class uiFrameManager : Component
{
    public const int ST_READY = 2, ST_GAME = 3, ST_KO = 4, ST_TIMEOVER = 5, ST_PVPOVER = 6, ST_CHALLENGER = 7;

    /// <summary>The live component</summary>
    public static uiFrameManager instance;
    /// <summary>TV items still to be spawned in this round</summary>
    public static int tvCount;
    /// <summary>Game frames since the last setState; incremented at the start of every doFrame, so the first game frame of a state sees 1</summary>
    public static int stateFrame;
    /// <summary>Replay end; isReplay is true while Global.gameFrame &lt; endReplayFrame</summary>
    public static int endReplayFrame;
    /// <summary>Team (1 or 2) that won the last decided knock-out or player-versus-player match</summary>
    public static int winTeamID;
    /// <summary>Team row (1 or 2) that a challenger takes</summary>
    public static int nextTeamID;
    /// <summary>Engine frame (Common.frameCount) at which the game status record is sent; -99 = none</summary>
    public static int sendGameStatusFrame = -99;
    /// <summary>Match state (table above)</summary>
    public static int state;
    /// <summary>
    /// per team (index 1 and 2; index 0 is not used) a counter whose meaning depends on the mode: fighters knocked out
    /// (player-versus-player), rounds lost (arcade), index of the last fighter brought in (story, coop)
    /// </summary>
    public static int[] pvpSpawnNo = new int[3];
    /// <summary>The fixed step runs game frames; the replay buttons clear and set it</summary>
    public static bool isPlaying = true;
    /// <summary>The current knock-out is a super knock-out</summary>
    public static bool isSuperKO;
    /// <summary>
    /// a player-versus-player match was interrupted (a player left or a challenger arrives); suppresses the checkpoint hooks until
    /// the next match reset
    /// </summary>
    public static bool interuptMatch;
    /// <summary>A checkpoint is being applied or frames re-simulated</summary>
    public static bool isRollback;
    /// <summary>A checkpoint of the host is being adopted</summary>
    public static bool isSnapshot;
    /// <summary>Frame of the snapshot that a player joining a running match starts from; -1 = none</summary>
    public static int rollbackFrame = -1;
    /// <summary>Name of the team-1 fighter whose introduction sound played this round</summary>
    public static string firstCharID = "";
    /// <summary>The super knock-out effect of the current knock-out</summary>
    public static Node objKO;
    /// <summary>The end-of-match fade effect</summary>
    public static Node objFade;
    /// <summary>Last game frame on which a knock-out may not yet be declared</summary>
    public static int blockKOFrame;
    /// <summary>Arcade round number shown in the round banner</summary>
    public static int roundNo = 1;
    /// <summary>Team row (1 or 2) of the local player in a player-versus-player match</summary>
    public static int pvpTeamID;
    /// <summary>Checkpoints of the current match</summary>
    public static List<GameState> gameStateList = [];
}
