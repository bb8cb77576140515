namespace Strovia.Game.core;

public partial class CharInfo
{
    public CharInfo() { }
    public CharInfo(string fighterID, bool isEnemy) => throw new NotImplementedException();
    public int GetStatNoItem(int stat) => throw new NotImplementedException();
    public int GetStat(int stat) => throw new NotImplementedException();
    public static string GetEquipStr() => throw new NotImplementedException();
    public static void SetEquipStr(string text) => throw new NotImplementedException();

    /// <summary>Level; raised to the saved backup by the session state</summary>
    public int lv = 1;
    /// <summary>Experience gathered toward the next level</summary>
    public float xp;
    /// <summary>Upgrade points per stat: 0 physical damage, 1 maximum HP, 2 magic damage, 3 luck</summary>
    public int[] stats = new int[4];
    /// <summary>Equipped items, slot 0 to 2; an empty slot holds none</summary>
    public Item[] itemList = new Item[3];
    /// <summary>Not used; shown names come from the display texts</summary>
    public string displayName = "";
    /// <summary>The fighter id without "char" and without everything from the first "_"</summary>
    public string name = "";
    /// <summary>Stem of the fighter's voice and move effect names</summary>
    public string soundName = "";
    /// <summary>1 Warrior, 2 Beast, 3 Wizard, 4 Tech, 5 Toon, 6 Undead, 7 Staff; 0 for a name the roster does not know</summary>
    public int type;
    /// <summary>
    /// star tier 1 to 4; 0 for the summoned fighters and stage extras the roster gives no tier, and for names the roster does not
    /// list
    /// </summary>
    public int starCount;
    /// <summary>Experience earned in the current match, paid out and reset by the results screens</summary>
    public float xpEarn;
    /// <summary>The fighter's own computer-fighter states; entry 0 is the state a computer-controlled fighter starts in</summary>
    public int[] aiStates;
    /// <summary>Take-off velocity of a jump: x horizontal, y vertical, in stage units per game frame</summary>
    public Vec3 jumpVel;
    /// <summary>Height of the fighter in stage units</summary>
    public float charHeight = 2f;
    /// <summary>Computer fighters: chance in percent of choosing a grab</summary>
    public float aiGrabPercent = 18f;
    /// <summary>Gravity per game frame while airborne from a jump</summary>
    public float jumpGravY = -0.0055f;
    /// <summary>Computer fighters: reach of a command grab</summary>
    public float aiCmdGrabRange = 2.5f;
    /// <summary>Reach of a grab</summary>
    public float grabRange = 1.2f;
    /// <summary>Walking speed per game frame</summary>
    public float walkSpeed = 0.065f;
    /// <summary>Gain per game frame of the X-skill meter</summary>
    public float chargeSpeedX;
    /// <summary>Gain per game frame of the Y-skill meter</summary>
    public float chargeSpeedY = 0.005f;
    /// <summary>Gain per game frame of the super meter</summary>
    public float chargeSpeedS = 0.0004f;
    /// <summary>Computer slot: answer to rapid attacks</summary>
    public int aiAntiRapids = 10;
    /// <summary>Computer slot: armoured move</summary>
    public int aiArmor;
    /// <summary>State a computer fighter may cancel into (controls</summary>
    public int aiCancelState = 14;
    /// <summary>When set, the state used instead of the generic hurt state (bosses: 70, ST_BOSSHURT)</summary>
    public int hurtState;
    /// <summary>The state used for falling (ST_FALL; bosses 64, ST_BOSSFALL); below 1 means 22</summary>
    public int fallState = 22;
    /// <summary>When 1 or more, the state every death enters (30, ST_DIE), instead of the usual choice</summary>
    public int dieStateAll;
    /// <summary>Computer slots</summary>
    public int aiBomb;
    public int aiEscape;
    public int aiProjectileHigh;
    public int aiBallWiper;
    public int aiCounter;
    /// <summary>Computer fighters: chance in percent of blocking an incoming hit</summary>
    public int aiBlockPercent = 50;
    /// <summary>Computer slots</summary>
    public int aiUppercut;
    public int aiMidDash;
    public int aiFarDash;
    public int aiBallPasserClose;
    public int aiBallPasserFar;
    public int aiPoke;
    public int aiJumpSpecial3M;
    /// <summary>Copies owned; the session state keeps it between 0 and 4</summary>
    public int dupeCount;
    /// <summary>Computer slot: set-up move</summary>
    public int aiSetup = 11;
    /// <summary>Chance in percent of evading a hit</summary>
    public int evadePercent;
    /// <summary>Computer slots</summary>
    public int aiMidMixup;
    public int aiFootsie;
    public int aiProjectile;
    public int aiRangedAtk;
    public int aiSlide;
    public int aiCmdGrab;
    public int aiAntiAirMid;
    /// <summary>Computer fighters: distance window for a jump attack</summary>
    public float aiJumpAtkRangeX = 2.7f;
    public float aiJumpAtkRangeY = 1f;
    /// <summary>Computer fighters: distance within which the super is used</summary>
    public float aiSuperRange = 2.8f;
    /// <summary>Record built for a story or coop opponent; enables the boss variants</summary>
    public bool isEnemy;
    /// <summary>Has a hold-X move (shown in the move hints)</summary>
    public bool hasHoldX;
    /// <summary>Has a super move</summary>
    public bool hasSuper = true;
    /// <summary>Shows no health bar</summary>
    public bool hideBar;
    /// <summary>Takes the win pose when its team wins</summary>
    public bool hasWin = true;
    /// <summary>Has the jumping X and Y specials</summary>
    public bool hasJumpX;
    public bool hasJumpY;
    /// <summary>Has a jumping super</summary>
    public bool hasJumpSuper;
    /// <summary>Has a pre-grab move</summary>
    public bool hasPregrab;
    /// <summary>Has a forward attack</summary>
    public bool hasFwdAtk;
    /// <summary>Has a walk-backwards animation</summary>
    public bool hasWalkB;
    /// <summary>Has a jump-B move</summary>
    public bool hasJumpB;
    /// <summary>Its body stays after death</summary>
    public bool keepCorpse;
}
