namespace Strovia.Game.core;

/// <summary>
/// The record of one fighter: what the player has made of it, and what the roster says about it. Speeds are in stage units per game
/// frame. The fields ai... name the move that a computer fighter uses in that situation; 0 means that it has none.
/// </summary>
public partial class CharInfo
{
    // ---- What the player has made of it ----

    public int lv = 1;
    /// <summary>Experience towards the next level.</summary>
    public float xp;
    /// <summary>Upgrade points: 0 physical damage, 1 health, 2 magic damage, 3 luck.</summary>
    public int[] stats = new int[4];
    /// <summary>Worn items; null is a free place.</summary>
    public Item?[] itemList = new Item?[3];
    /// <summary>Copies owned, the first included: 0 to 4.</summary>
    public int dupeCount;
    /// <summary>Experience of the running match, paid out by the results.</summary>
    public float xpEarn;

    // ---- Who it is ----

    /// <summary>The fighter id without skin.</summary>
    public string name = "";
    /// <summary>How the names of its sounds begin.</summary>
    public string soundName = "";
    public const int Warrior = 1, Beast = 2, Wizard = 3, Tech = 4, Toon = 5, Undead = 6, Staff = 7;
    /// <summary>One of these; 0 for a stranger.</summary>
    public int type;
    /// <summary>1 to 4 stars; 0 for summoned helpers and strangers.</summary>
    public int starCount;
    /// <summary>An opponent in the story or on the team tour: bosses have their own values there.</summary>
    public bool isEnemy;

    // ---- How it moves ----

    public float walkSpeed = 0.065f;
    /// <summary>Speed at take-off.</summary>
    public Vec3 jumpVel = new(0.05f, 0.13f);
    public float jumpGravY = -0.0055f;
    public float grabRange = 1.2f;
    /// <summary>Where his health bar is, as long as he has no looks to measure.</summary>
    public float charHeight = 2;
    /// <summary>What the meters of the X skill, the Y skill and the super gain in a game frame; 1 is full.</summary>
    public float chargeSpeedX = 1 / 70f;
    public float chargeSpeedY = 0.005f;
    public float chargeSpeedS = 0.0004f;

    // ---- What it has ----

    public bool hasHoldX;
    /// <summary>His Y skill is stronger when the button is held.</summary>
    public bool hasHoldY;
    /// <summary>Throws behind when the way back is held during a grab.</summary>
    public bool hasHoldA;
    public bool hasPregrab;
    /// <summary>Has a forward attack. Nothing asks for it.</summary>
    public bool hasFwdAtk;
    /// <summary>Moves of his script that he doesn't use: summoned ones who borrow the script of somebody stronger.</summary>
    public int[] lacks = [];
    public bool hasWalkB;
    public bool hasJumpB;
    /// <summary>Poses when its team wins.</summary>
    public bool hasWin = true;
    /// <summary>Shows no health bar.</summary>
    public bool hideBar;
    /// <summary>Its body stays after death.</summary>
    public bool keepCorpse;

    // ---- States that replace the usual ones ----

    /// <summary>Replaces the hurt state of the moment; 0 for none.</summary>
    public int hurtState;
    public int fallState = FightStates.ST_FALL;
    /// <summary>Every death leads here; 0 leaves the usual choice.</summary>
    public int dieStateAll;

    // ---- How the computer plays it ----

    /// <summary>Its own computer states; the first is its brain.</summary>
    public int[] aiStates = [FightStates.AI_BASIC];
    public int aiPoke;
    public int aiFootsie;
    public int aiSetup = FightStates.ST_LOWATTACK;
    public int aiSlide;
    public int aiMidMixup;
    public int aiMidDash;
    public int aiFarDash;
    public int aiUppercut;
    public int aiAntiAirMid;
    public int aiJumpSpecial3M;
    public int aiCounter;
    public int aiArmor;
    public int aiBomb;
    public int aiProjectile;
    public int aiProjectileHigh;
    public int aiRangedAtk;
    /// <summary>Answer to a projectile that can be struck away, and moves that carry the fighter past one.</summary>
    public int aiBallWiper;
    public int aiBallPasserClose;
    public int aiBallPasserFar;
    /// <summary>Answer to rapid attacks.</summary>
    public int aiAntiRapids = FightStates.ST_ATTACK;
    /// <summary>Command grab. Above 0 nobody escapes this fighter's grabs, whoever plays it.</summary>
    public int aiCmdGrab;
    public float aiCmdGrabRange = 2.5f;
    /// <summary>State that a move may be cancelled into.</summary>
    public int aiCancelState = FightStates.ST_SKILLX;
    /// <summary>Chances in percent: to grab, to block a hit, to evade it.</summary>
    public float aiGrabPercent = 18;
    public int aiBlockPercent = 50;
    public int evadePercent;
    /// <summary>Reach of an attack in the air, and of the super.</summary>
    public float aiJumpAtkRangeX = 2.7f;
    public float aiJumpAtkRangeY = 1;
    public float aiSuperRange = 2.8f;
}
