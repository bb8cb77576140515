namespace Strovia.Game.match;

// Who and what takes part, and what they leave behind. All lists are in order of registration.
public sealed partial class MatchRecord
{
    /// <summary>Every live fight object, and the fighters among them.</summary>
    public readonly List<GameObj> objList = [], fighterList = [];
    /// <summary>Objects by identity. A search takes the first of equals.</summary>
    public readonly OrderedDictionary<string, GameObj> objectMap = new(StringComparer.Ordinal);
    /// <summary>The fighters by their place in the match; 0 is the local human's in story and arcade.</summary>
    public readonly Player[] plrList = new Player[4];
    /// <summary>Identities of the fighters who were knocked out.</summary>
    public readonly List<string> deadList = [];
    /// <summary>What is pressed, by the identity of the fighter.</summary>
    public readonly Dictionary<string, InputLog> inputsAll = new(StringComparer.Ordinal);

    public readonly List<Weapon> weapons = [];
    public readonly List<HitBox> hitBoxes = [];
    public readonly List<HurtBox> hurtBoxes = [];

    // ---- The arena ----

    public readonly List<MovingPlatform> platforms = [];
    public readonly List<RespawnPoint> respawnPoints = [];
    /// <summary>Game frames that the pause of a super still lasts.</summary>
    public int superPauseAllFrame;
    /// <summary>When and where something fell so hard that loose things of the arena jump.</summary>
    public int slamFrame;
    public Vec3 slamPos;

    // ---- What happens once, however often its frame runs ----

    /// <summary>Experience for hits, and those whose fall with their team the account has been paid for in this round.</summary>
    public readonly List<(int Frame, GameObj By, GameObj Victim, CharInfo Earner, float Damage)> credits = new(1000);
    public readonly HashSet<string> paidFalls = new(StringComparer.Ordinal);
    /// <summary>The hits by the first letters of their line in the log.</summary>
    public readonly Dictionary<string, string> printMap = new(StringComparer.Ordinal);
    /// <summary>What has sounded in this round, by effect and game frame.</summary>
    public readonly HashSet<(string Effect, int GameFrame)> soundMap = [];
    /// <summary>The living effects of single events, and the first one under each key, which counts on after its end.</summary>
    public readonly List<removeOnRollback> effects = [];
    public readonly Dictionary<removeOnRollback.Key, removeOnRollback> dupeMap = [];

    // ---- The view ----

    public readonly List<CameraTarget> cameraTargets = [];
    /// <summary>Where the camera rig should stand.</summary>
    public Vec3 targetPos;
    /// <summary>Game frame from which the camera's next step jumps instead of easing; -1 when none is pending.</summary>
    public int resetFrame;
    /// <summary>Above 0 the camera pans at a constant speed until it arrives.</summary>
    public int panFrame;
    /// <summary>Steps of shaking that are left; others start a shake by setting it.</summary>
    public int shakeFrame = -1;
    /// <summary>Game frame at which the count of hits in a row last changed.</summary>
    public int showComboFrame;
    /// <summary>Engine step up to which the press that closed the pause is no jump.</summary>
    public int blockJumpFrame = -1;
}
