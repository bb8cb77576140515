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
}

public partial class HitBox
{
    public static void doFramesAll() => throw new NotImplementedException();
}

public partial class HurtBox
{
    public static void doFramesAll() => throw new NotImplementedException();
}
