namespace Strovia.Game.fight;

public partial class GameObj : Component
{
    /// <summary>
    /// combo count reported for the object by cooperative partners; in cooperative play comboCount is raised to it on each hit;
    /// reset with comboCount
    /// </summary>
    public int comboCoop;
    /// <summary>Stamp of the grab-break window</summary>
    public int techGrabFrame;
    /// <summary>Fighter life stamp: a fighter whose stamp is set and passed removes itself</summary>
    public int timeOutFrame;
    /// <summary>
    /// grab protection: canGrab refuses while gameFrame &lt; blockGrabFrame; blockGrabTime() is true while gameFrame ≤
    /// blockGrabFrame
    /// </summary>
    public int blockGrabFrame;
    /// <summary>&gt; 0 while a perfectly timed reversal is pending; the next hit or grab of the object shows a reversal text and clears it</summary>
    public int reversalFrame;
    /// <summary>Queued state; replaces the next neutral target of setState</summary>
    public int autoState;
    /// <summary>Character number, a GameObj.CH_* value</summary>
    public int charNo;
    /// <summary>Hits the current move still absorbs without a hurt state; 0 on every state change</summary>
    public int armor;
    /// <summary>
    /// projectile handling of the current move: 0 none, 1 projectiles that hit the object do nothing, 2 the object's hit box clashes
    /// with projectiles and projectiles that hit it are destroyed
    /// </summary>
    public int hitFireballMode;
    /// <summary>Game frame of creation by spawning; 0 for placed objects</summary>
    public int spawnFrame;
    /// <summary>Previous state</summary>
    public int prevState;
    /// <summary>End stamp or end count of the current timed state or lifetime, used by the subclasses</summary>
    public int endFrame;
    /// <summary>The state number of the object's entrance</summary>
    public int introState;
    /// <summary>The object's cursor in the random table</summary>
    public int rndID;
    /// <summary>
    /// team: 1 the first side (the human side in single-player and cooperative play), 2 and above the other sides; 0 and below no
    /// side
    /// </summary>
    public int teamID;
    /// <summary>Hits taken in the running combo</summary>
    public int comboCount;
    /// <summary>The object cannot be hit while gameFrame &lt; invFrame</summary>
    public int invFrame;
    /// <summary>Stamp set to gameFrame + 1 when the object's attack connects</summary>
    public int attackFrame;
    /// <summary>Hit-stop frames that the object's hits cause; default 8</summary>
    public int shakeDelay;
    /// <summary>Landing stamp, carried in snapshots</summary>
    public int landFrame;
    /// <summary>Hit-stop frames still to run; 0 when none</summary>
    public int shakeFrame;
    /// <summary>The neutral state (normally ST_STAND 1)</summary>
    public int defaultState;
    /// <summary>Frames spent in the current state; 0 on entry</summary>
    public int stateFrame;
    /// <summary>The object's standard hurt state (normally ST_HURT 7)</summary>
    public int hurtState;
    /// <summary>The object's knock-down state (normally ST_FALL 22)</summary>
    public int fallState;
    /// <summary>The object's knock-out state (normally ST_DIE 30)</summary>
    public int dieState;
    /// <summary>The object's block state (normally ST_BLOCK 9)</summary>
    public int blockState;
    /// <summary>Length of a hurt state in frames (20 for fighters</summary>
    public int hurtTime;
    /// <summary>Current state, a GameObj.ST_* or GameObj.AI_* value</summary>
    public int state;
    /// <summary>Hits the object still absorbs completely</summary>
    public int absorbCount;
    /// <summary>Damage of the running combo: the sum of the rounded-up damage numbers</summary>
    public float comboDmg;
    /// <summary>Absolute horizontal scale of the visual at set-up</summary>
    public float startScale;
    /// <summary>Charge meters of the X skill, the Y skill and the super; taking hits feeds chargeS</summary>
    public float chargeX;
    public float chargeY;
    public float chargeS;
    /// <summary>Speed factor of the current pose or grab blend; 0 on every state change</summary>
    public float animSpeed;
    /// <summary>Animation marker ratio set by DummyFrame, also used by grabs</summary>
    public float animRatio;
    /// <summary>Health and maximum health</summary>
    public float hp;
    public float maxHP;
    /// <summary>Damage of the object's physical moves</summary>
    public float baseDamage;
    /// <summary>Damage of the object's magic moves (super, skills, jump skills)</summary>
    public float magicDamage;
    /// <summary>Damage of the current move, set on each state change</summary>
    public float damage;
    /// <summary>Vertical acceleration per frame</summary>
    public float gravY;
    /// <summary>Absolute scale of the object; facing is the sign of the transform's x scale</summary>
    public float scale;
    /// <summary>Ground point below the object, refreshed by snapPos</summary>
    public Vec3 groundPos;
    /// <summary>Home or respawn position</summary>
    public Vec3 spawnPos;
    /// <summary>Position value kept by stage objects</summary>
    public Vec3 pos;
    /// <summary>Velocity per frame</summary>
    public Vec3 vel;
    /// <summary>Knock-back that the object's hits give (copied into the victim's hurtVel)</summary>
    public Vec3 hurtImpact;
    /// <summary>Steering velocity per frame</summary>
    public Vec3 steer;
    /// <summary>Last position outside solid geometry</summary>
    public Vec3 lastValidPos;
    /// <summary>Knock-back velocity received from the last hit</summary>
    public Vec3 hurtVel;
    /// <summary>Scratch vector of the move scripts; holds the position at which the default state was entered</summary>
    public Vec3 tempVec;
    /// <summary>Name shown on the HP bar</summary>
    public string displayName = "";
    /// <summary>Badge text shown on the HP bar</summary>
    public string badge = "";
    /// <summary>Template name of an extra hit effect of the current move; cleared on each state change</summary>
    public string fxHitName = "";
    /// <summary>Name of the template the object was spawned from</summary>
    public string prefabName = "";
    /// <summary>Identity of targetObj</summary>
    public string targetID = "";
    /// <summary>Identity of objGrabbed</summary>
    public string grabbedID = "";
    /// <summary>Animation name shown by the rollback debug display</summary>
    public string animName = "";
    /// <summary>Grab animation of the current move; non-empty marks a grabbing move; "grabS" marks a super grab</summary>
    public string grabAnim = "";
    /// <summary>Non-empty when the current move rebounds on contact</summary>
    public string reboundName = "";
    /// <summary>Identity</summary>
    public string objectID = "";
    /// <summary>Identity of objAttacker</summary>
    public string attackID = "";
    /// <summary>The grab was confirmed by the deciding peer (asynchronous play)</summary>
    public bool isRealGrab;
    /// <summary>The visual carries the critical-hit tint</summary>
    public bool isCrited;
    /// <summary>The object survives rollback clean-up</summary>
    public bool keepAlive;
    /// <summary>The knock-out was reported once in asynchronous play</summary>
    public bool aSyncDied;
    /// <summary>Destruction bookkeeping done</summary>
    public bool destroyed;
    /// <summary>The fighter counts for the boss sums</summary>
    public bool isBoss;
    /// <summary>A computer fighter crouches (counts as crouching, cleared on each state change)</summary>
    public bool aiDuck;
    /// <summary>Hits from computer fighters are ignored</summary>
    public bool ignoreAI;
    /// <summary>The object's hits cannot be blocked</summary>
    public bool unBlockable;
    /// <summary>Set-up done</summary>
    public bool isInit;
    /// <summary>The object is a projectile that clashes with other projectiles</summary>
    public bool isFireball;
    /// <summary>The fighter turns to its target on its own</summary>
    public bool autoFace;
    /// <summary>Computer-driven</summary>
    public bool isAI;
    /// <summary>The object is left out of snapshots</summary>
    public bool ignoreSync;
    /// <summary>A snapshot of the object was taken</summary>
    public bool hasSnap;
    /// <summary>Nearest opponent, kept by the fighter step</summary>
    public GameObj objClosest;
    /// <summary>Spawning parent when a template sets it (read by projectiles; spawning does not set it</summary>
    public GameObj objSpawnParent;
    /// <summary>The object this one holds</summary>
    public GameObj objGrabbed;
    /// <summary>The object holding this one</summary>
    public GameObj objGrabber;
    /// <summary>Owner of a spawned object, or the target of a fighter</summary>
    public GameObj targetObj;
    /// <summary>Last object that hit this one</summary>
    public GameObj objAttacker;
    /// <summary>Templates addressed by doSpawn(int)</summary>
    public Template[] objSpawn;
    /// <summary>The object's two hit boxes: index 0 the child "hitBox", index 1 "hitBox2", filled by the subclass set-up</summary>
    public HitBox[] hitBox = new HitBox[2];
    /// <summary>The object's two hurt boxes: index 0 "hurtBox", index 1 "hurtBox2"</summary>
    public HurtBox[] hurtBox = new HurtBox[2];
    /// <summary>The object's HP bar, if any</summary>
    public HPBar hpBar;
    /// <summary>The visual</summary>
    public Node objVisual;
    /// <summary>The fighter record; null for non-fighters</summary>
    public CharInfo info;
    /// <summary>The visual's animator</summary>
    public Animator anim;
    /// <summary>The visual's normal material</summary>
    public Look matDefault;
    /// <summary>HurtList is not emptied when the hit boxes go inactive</summary>
    public bool keepHurtList;
    /// <summary>Network player number of the peer that runs the object (asynchronous play)</summary>
    public int ownerID;
    /// <summary>Frames the object has been a camera target</summary>
    public int camTargetFrame;
    /// <summary>Last stateFrame of the current move at which it may still be cancelled; 11 on each state change</summary>
    public int cancelFrame;
    /// <summary>Stamp of the last hit taken</summary>
    public int hurtFrame;
    /// <summary>State lock stamp; grabs set it to gameFrame + 60 on both sides</summary>
    public int lockStateFrame;
    /// <summary>&gt; 0 when the current move knocks down; 0 on each state change</summary>
    public int fallDamage;
    /// <summary>States of the computer fighter's repertoire</summary>
    public int[] aiStates;
    /// <summary>Identities of the objects that the current move has already hit</summary>
    public List<string> hurtList = [];
    /// <summary>Ground shadow</summary>
    public Node shadow;
    /// <summary>Spawn and effect point of the visual</summary>
    public Node dummy;
    /// <summary>Last snapshot taken of the object</summary>
    public FrameData lastSnap;
    /// <summary>Every live fight object, in registration order</summary>
    public static List<GameObj> objList = [];
    /// <summary>Identities of knocked-out fighters of the running match (filled and emptied by the match driver</summary>
    public static List<string> deadList = [];
    /// <summary>Frames of the running super pause</summary>
    public static int superPauseAllFrame;
    /// <summary>Game frame on which stage objects react to a slam</summary>
    public static int slamFrame;
    /// <summary>Position of that slam</summary>
    public static Vec3 slamPos;
    /// <summary>(-1, 1, 1): scale factor for facing left</summary>
    public static Vec3 leftVec;
    /// <summary>(1, 1, 1): scale factor for facing right</summary>
    public static Vec3 rightVec;
    /// <summary>The fighters, in registration order</summary>
    public static List<GameObj> fighterList = [];
    /// <summary>Identity registry</summary>
    public static readonly OrderedDictionary<string, GameObj> objectMap = [];
    /// <summary>Hit log</summary>
    public static Dictionary<string, string> printMap = [];
}
