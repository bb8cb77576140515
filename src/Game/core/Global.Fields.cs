namespace Strovia.Game.core;

public partial class Global : Component
{
    /// <summary>Story campaign fight or screens</summary>
    public static bool isStory;
    /// <summary>Online cooperative story</summary>
    public static bool isCoop;
    /// <summary>Online player-versus-player</summary>
    public static bool isPVP;
    /// <summary>Arcade ladder</summary>
    public static bool isArcade;
    /// <summary>Practice fight (set by the story team start's practice button, cleared when the fight is left)</summary>
    public static bool isTraining;
    /// <summary>A networked session is in use (coop or PvP)</summary>
    public static bool isMulti;
    /// <summary>Asynchronous netcode in force (coop default); false means rollback netcode</summary>
    public static bool isAsync;
    /// <summary>Cleared when the title screen or the story map starts; read by the fight set-up and by GetPhotonPlrID</summary>
    public static bool isStandalone = true;
    /// <summary>Room mode chosen by the title screen's coop and PvP buttons: host-or-client rooms when true, shared rooms when false</summary>
    public static bool isHostClientMode = true;
    /// <summary>PvP entered through automatic matchmaking</summary>
    public static bool isPVPMatchMaking;
    /// <summary>Game-status bookkeeping of the room lobby</summary>
    public static bool hasGameStatus;
    /// <summary>Online modes switched on by the server's health document</summary>
    public static bool hasCOOP = true;
    public static bool hasPVP = true;
    /// <summary>Beta build: selects the beta save file name and beta account prefix</summary>
    public static bool isBeta;
    /// <summary>Set by the record sync when the server flags the account</summary>
    public static bool isHacker;
    /// <summary>
    /// index 1 the local side's fighters, index 2 the opponents; index 0 is never filled. Entries 1 and 2 are created as empty lists
    /// when the Global object is created; filled by UpdateTeamListGame
    /// </summary>
    public static List<string>[] teamListGame = new List<string>[3];
    /// <summary>The story team, captain first</summary>
    public static List<string> teamListStory = [];
    /// <summary>One team entry per coop player slot, "" when the slot is free</summary>
    public static string[] teamListCoop = new string[4];
    /// <summary>
    /// row 0 the local selection (fighter ids in columns 0 to 2), rows 1 and 2 the two teams (team entries in columns 0 to 2);
    /// column 3 is not used
    /// </summary>
    public static string[,] teamListPVP = new string[3, 4];
    /// <summary>Waiting entries of PvP challengers, oldest first</summary>
    public static List<string> waitingListPVP = [];
    /// <summary>Stage id of the match; plain get and set</summary>
    public static int stageID { get; set; } = 1;
    /// <summary>The StageInfo of the match; plain get and set</summary>
    public static StageInfo currentStageInfo { get; set; }
    /// <summary>Difficulty: 0, 1, 2 in the story (2 the hardest), the lobby's game mode online</summary>
    public static int diffID;
    /// <summary>First stage of a coop run (set by the coop stage picker and by received game status)</summary>
    public static int startStageID;
    /// <summary>Arcade ladder position: 0 no run, 1 to 10 current stage</summary>
    public static int arcadeStageID;
    /// <summary>Root object of the loaded arena; kept by RootRoom and the screen loader</summary>
    public static Node rootRoom;
    /// <summary>Furthest unlocked stage per mode, indexed by modeID()</summary>
    public static int[] unlockedStageID = new int[7];
    /// <summary>Launch counter used by the title screen and the opening cutscene</summary>
    public static int playCount;
    /// <summary>Game frame of the running match; -1 until a match driver starts a match</summary>
    public static int gameFrame = -1;
    /// <summary>
    /// engine step count (Common.frameCount) at which the first game-status record of the room arrived; set only while it is 0 or
    /// less; phases the client's clock-sync sends (every 50 engine steps)
    /// </summary>
    public static int myJoinFrame = -999999;
    /// <summary>Pending clock correction in game frames (positive: frames to add, negative: frames to skip)</summary>
    public static int riftCorrect;
    /// <summary>Clock-sync bookkeeping of the client</summary>
    public static int riftSwing;
    public static int adjustFrame;
    /// <summary>The last five lag samples of the clock sync, written round-robin; 0 means no sample</summary>
    public static int[] myPings = new int[5];
    /// <summary>Next slot of myPings to write</summary>
    public static int myPingsNo;
    /// <summary>Current lag estimate written by the clock sync</summary>
    public static int myLag;
    /// <summary>Number of frames a grab's hit box stays active, passed by the fighters' grab moves</summary>
    public static int grabActiveFrame = 1;
    /// <summary>Engine-frame deadline of the room lobby's join wait; 0 or -1 when none</summary>
    public static int lobbyTimeoutFrame;
    /// <summary>Account name</summary>
    public static string playerName = "";
    /// <summary>Account level, 1 to 20</summary>
    public static int acctLv = 1;
    /// <summary>Account XP within the level</summary>
    public static float acctXP;
    /// <summary>Account age in days from the record sync; -1 unknown</summary>
    public static int acctDays = -1;
    /// <summary>PvP rating; -1 unknown</summary>
    public static int myELO = -1;
    /// <summary>The player has answered the rating request</summary>
    public static bool hasRated;
    /// <summary>Owned fighter ids</summary>
    public static List<string> charList { get => throw new NotImplementedException(); set => throw new NotImplementedException(); }
    /// <summary>Owned skin ids (fighter id with "_skin" and a number)</summary>
    public static List<string> skinList = [];
    /// <summary>Owned equipment items, one entry per item full name</summary>
    public static List<Item> itemList = [];
    /// <summary>The player's fighter records (CharInfo by base name</summary>
    public static Dictionary<string, CharInfo> MyCharRecords = [];
    /// <summary>Pending win-draft count from the wallet</summary>
    public static int winDraft;
    /// <summary>Five team slot texts persisted by the record; nothing else reads or writes them</summary>
    public static string[] strTeamSlot = new string[5];
    /// <summary>Compared by the record save with the story team's text; nothing changes it</summary>
    public static string strTeamAuto = "";
    /// <summary>Coin balance from the server wallet</summary>
    public static int serverCoins;
    /// <summary>Coins granted locally</summary>
    public static int coinsAdded = 100;
    /// <summary>Coins spent locally</summary>
    public static int coinsUsed;
    /// <summary>Coins earned in the current match before the payout bands</summary>
    public static float coinsEarn;
    /// <summary>Arcade tokens</summary>
    public static int tokens = 12;
    /// <summary>Server time of the last token update</summary>
    public static long tokens_updated_at;
    /// <summary>Gem balance, locally shown extra gems, gems earned in the match</summary>
    public static int gems;
    public static int gems_fake;
    public static int gemsEarn;
    /// <summary>Rewarded adverts left today</summary>
    public static int adsRemaining;
    /// <summary>Shop adverts watched on the day shopAdDay (kept by the shop</summary>
    public static int shopAdCount;
    public static string shopAdDay = "";
    /// <summary>The three gem-bonus times of the wallet (Unix time)</summary>
    public static long gems_bonus_small_unix;
    public static long gems_bonus_medium_unix;
    public static long gems_bonus_large_unix;
    /// <summary>Arcade prizes still claimable</summary>
    public static int arcade_prizes_remaining;
    /// <summary>Effects and music switched on</summary>
    public static bool hasSound = true;
    public static bool hasMusic = true;
    /// <summary>Volumes 0 to 1</summary>
    public static float musicVolume = 0.7f;
    public static float sfxVolume = 1.0f;
    /// <summary>1 floating joystick, other values fixed pad</summary>
    public static int btnStyle;
    /// <summary>Touch button scale</summary>
    public static float btnSize;
    /// <summary>Touch layout 1 or 2</summary>
    public static int btnLayout;
    /// <summary>Target frame rate, 30 or 60</summary>
    public static int qualityLevel;
    /// <summary>Gamepad neutral option</summary>
    public static bool isGamepadNeutral = true;
    /// <summary>1, 2, or 3 for the arcade-stick layout</summary>
    public static int gamepadLayout = 1;
    /// <summary>Face-button order 1 or 2</summary>
    public static int gamepadABXYBAYX = 1;
    /// <summary>The one Global object, set on creation</summary>
    public static Global Instance;
    /// <summary>Engine real time at the last analytics event</summary>
    public static float realtimeSinceStartup;
    /// <summary>Tint of shadow clones</summary>
    public static Rgba shadowCloneColor;
    /// <summary>
    /// hit flash, spawn, invincibility and normal sprite materials, copied on creation from the instance fields matHit,
    /// matNamelessSpawn, matImmune, matDefault
    /// </summary>
    public static Look materialHit;
    public static Look materialNamelessSpawn;
    public static Look materialImmune;
    public static Look materialDefault;
    /// <summary>Material per crit element 1 to 6, copied from the instance field matCrit (entry 0 stays null)</summary>
    public static Look[] materialCrit = new Look[7];
    /// <summary>
    /// entry 0 from matShadowClone[0], entries 1 to 10 from matShadowClone[1] (from matShadowClone[0] when the instance array has
    /// one entry)
    /// </summary>
    public static Look[] materialShadowClone = new Look[11];
    /// <summary>Every fight material: matCrit[1] to matCrit[6], then matDefault, matImmune, matNamelessSpawn, matHit</summary>
    public static List<Look> matList = [];
}
