namespace Strovia.Game.fight;

// Names that the move scripts and the match driver call. The whole file goes as soon as the fight objects bring their own.
public partial class GameObj
{
    public virtual void init() => throw new NotImplementedException();
    public void setState(int newState) => throw new NotImplementedException();
    public bool isStand() => throw new NotImplementedException();
    public bool isDuck() => throw new NotImplementedException();
    public bool isJump() => throw new NotImplementedException();
    public bool isHurtState(int s) => throw new NotImplementedException();
    public bool isSpawn() => throw new NotImplementedException();
    public void addHP(float val) => throw new NotImplementedException();
    public Node doSpawn(string name, bool autoInit) => throw new NotImplementedException();
    public Node doSpawn(string name) => throw new NotImplementedException();
    public void checkValidPos(Vec3 posBackup) => throw new NotImplementedException();
    public Vec3 getSyncPos() => throw new NotImplementedException();
    public static bool inWall(Vec3 pos) => throw new NotImplementedException();
    public void playSound(string name) => throw new NotImplementedException();
    public void doSuperPauseAll(int frames) => throw new NotImplementedException();
    public void setSlam() => throw new NotImplementedException();
    public void setShake(int frames) => throw new NotImplementedException();
    public static void doNukeSpawns(int teamID) => throw new NotImplementedException();
    public static float GetBossHP() => throw new NotImplementedException();
    public static float GetBossMaxHP() => throw new NotImplementedException();
    public static int GetAllyCount(int team) => throw new NotImplementedException();
    public static void doFramesAll() => throw new NotImplementedException();
    public static float GetTeamHP(int team) => throw new NotImplementedException();
    public static void doNuke(int teamID) => throw new NotImplementedException();
    public static void doNukeOthers(int teamID) => throw new NotImplementedException();
    public void DestroyNow() => throw new NotImplementedException();
    public bool isDieState() => throw new NotImplementedException();
    public bool isNeutral() => throw new NotImplementedException();
    public void doAnim(string clip, int layer, float t) => throw new NotImplementedException();
    public static void doCrit(GameObj objAttack, GameObj objHurt, Vec3 hitPos, int element, float dmg) => throw new NotImplementedException();
    public int GetElementNo() => throw new NotImplementedException();
    public void deductHP(float dmg) => throw new NotImplementedException();
    public void deductHP(float dmg, GameObj objAttack) => throw new NotImplementedException();
    public void deductHP(float dmg, GameObj objAttack, string type) => throw new NotImplementedException();
    public void copyHPDown() => throw new NotImplementedException();
    public void copyHPUp() => throw new NotImplementedException();
    public static float GetTypeAdvantage(int typeAtk, int typeHurt) => throw new NotImplementedException();
    public void onHurt(GameObj objAttack, Vec3 hitPos) => throw new NotImplementedException();
    public void onGrab(GameObj objAttack, bool isRealHit) => throw new NotImplementedException();
    public void printHol(string s) => throw new NotImplementedException();
    public void snapPos() => throw new NotImplementedException();
    public virtual bool isGrounded() => false;
    public Vec3 GetFaceDir() => throw new NotImplementedException();
    public Vec3 GetFwdDir() => throw new NotImplementedException();
    public Vec3 GetVelDir() => throw new NotImplementedException();
    public Vec3 getBarPos() => throw new NotImplementedException();
    public Vec3 getHeadPos() => throw new NotImplementedException();
    public void updateShake() => throw new NotImplementedException();
    public void SetBoss() => throw new NotImplementedException();
    public void doAnim(string clip) => throw new NotImplementedException();
    public Look getMatDefault() => throw new NotImplementedException();
    public void baseWeapon() => throw new NotImplementedException();
    public void clearHitboxes() => throw new NotImplementedException();
    public void sendAction() => throw new NotImplementedException();
    public void sendAction(int s) => throw new NotImplementedException();
    public void sendActionMid() => throw new NotImplementedException();
    public bool isNeutral(int s) => throw new NotImplementedException();
    public bool isDuck(int s) => throw new NotImplementedException();
    public bool isJumpAll() => throw new NotImplementedException();
    public bool isBlockState(int s) => throw new NotImplementedException();
    public bool isHurtStateGround(int s) => throw new NotImplementedException();
    public bool isFallState(int s) => throw new NotImplementedException();
    public bool isDieState(int s) => throw new NotImplementedException();
    public static bool isQueenFlyState(int s) => throw new NotImplementedException();
    public bool isHideState() => throw new NotImplementedException();
    public static bool isHideBar(GameObj obj) => throw new NotImplementedException();
    public bool canDizzy() => throw new NotImplementedException();
    public bool isInv() => throw new NotImplementedException();
    public bool isNormalAtk() => throw new NotImplementedException();
    public bool isGrab() => throw new NotImplementedException();
    public bool isSuperGrab() => throw new NotImplementedException();
    public bool isCmdGrab() => throw new NotImplementedException();
    public bool isMagicMove() => throw new NotImplementedException();
    public bool isGroundGrab() => throw new NotImplementedException();
    public bool isAirGrab() => throw new NotImplementedException();
    public bool isHopping() => throw new NotImplementedException();
    public bool hasGrabY() => throw new NotImplementedException();
    public bool blockGrabTime() => throw new NotImplementedException();
    public bool canGrab(GameObj p) => throw new NotImplementedException();
    public bool canCmdGrab(GameObj p) => throw new NotImplementedException();
    public bool isSuperWep() => throw new NotImplementedException();
    public bool isPlrOther() => throw new NotImplementedException();
    public virtual void doState() { }
    public virtual void doFrame() { }
    public virtual void onAttack(GameObj objHurt) { }
    public virtual void onFireballHit() { }
    public static GameObj getObj(string targetID) => throw new NotImplementedException();
    public static string getObjID(GameObj obj) => throw new NotImplementedException();
    public int GetPhotonPlrID() => throw new NotImplementedException();
    public bool isPlr() => throw new NotImplementedException();
    public bool isMySpawn() => throw new NotImplementedException();
    public bool ownerIDSelf() => throw new NotImplementedException();
    public static int GetCharNo(string name) => throw new NotImplementedException();
    public Node doSpawn(Template template, bool autoInit) => throw new NotImplementedException();
    public Node doSpawn(int spawnNo, bool autoInit) => throw new NotImplementedException();
    public Node doSpawn(int spawnNo) => throw new NotImplementedException();
    public static float GetBossHP(GameObj excludeObj) => throw new NotImplementedException();
    public static int GetMyTeamSize() => throw new NotImplementedException();
    public static int GetAllySwapCount(int team) => throw new NotImplementedException();
    public static float ExtraPlayerCount() => throw new NotImplementedException();
    public void baseState() => throw new NotImplementedException();
    /// <summary>How far the clip in animName is, 0 to 1.</summary>
    public float animTime;

    /// <summary>May a computer fighter see and target him? The states write it, the painter obeys it.</summary>
    public bool visualActive = true;
}

public partial class FrameData
{
    public static float grabHeight = 1;
    public static readonly string[] shadowBossSpawns = ["Obsidion", "Rizadizuz", "Balor", "Redoz", "Damien"];

    public static void setHurtBox(GameObj p, float x, float y, float w, float h) => throw new NotImplementedException();
    public static void setHurtBox(GameObj p, string name, float x, float y, float w, float h, int duration) => throw new NotImplementedException();
    public static void setHurtBoxLoop(GameObj p, string name, float x, float y, float w, float h, int loop, int start, int duration) => throw new NotImplementedException();
    public static void setHitBoxNew(GameObj p, string name, float x, float y, float w, float h, int start, int duration) => throw new NotImplementedException();
    public static void setHitBoxLoop(GameObj p, float x, float y, float w, float h, int loop, int start, int duration) => throw new NotImplementedException();
    public static void doAnim(GameObj p, string anim, int frames) => throw new NotImplementedException();
    public static void doAnim(GameObj p, string anim, int frames, int offsetFrames, bool forced) => throw new NotImplementedException();
    public static void doAnimLoop(GameObj p, string anim, int frames) => throw new NotImplementedException();
    public static void setHurtBoxNew(GameObj p, string name, float x, float y, float w, float h, int start, int duration) => throw new NotImplementedException();
    public static void setHitBox(GameObj p, float x, float y, float w, float h, int duration) => throw new NotImplementedException();
    public static void setHitBox(GameObj p, string name, float x, float y, float w, float h, int duration) => throw new NotImplementedException();
    public static void setHitBoxNew(GameObj p, float x, float y, float w, float h, int start, int duration) => throw new NotImplementedException();
    public static void doAnimReverse(GameObj p, string anim, int frames, float offset) => throw new NotImplementedException();
}

public partial class HitBox
{
    public static void doFramesAll() => throw new NotImplementedException();
}

public partial class HurtBox
{
    public static void doFramesAll() => throw new NotImplementedException();
}
