namespace Strovia.Game.fight;

/// <summary>Health that one of the player's fighters has lost.</summary>
/// <param name="Victim">His identity.</param>
/// <param name="By">The identity of who took it; empty for the arena.</param>
public readonly record struct Loss(int Frame, string Victim, string By, float Health, Harm Harm);

/// <summary>Who and what takes part in a match, and what they leave behind. All lists are in order of registration.</summary>
public sealed class FightField
{
    /// <summary>Every live fight object, and the fighters among them.</summary>
    public readonly List<GameObj> objList = [], fighterList = [];
    /// <summary>Objects by identity. A search takes the first of equals.</summary>
    public readonly OrderedDictionary<string, GameObj> objectMap = new(StringComparer.Ordinal);
    /// <summary>The fighters by their place in the match; 0 is the local human's in story and arcade.</summary>
    public readonly Player?[] plrList = new Player?[4];
    /// <summary>What is pressed, by the identity of the fighter.</summary>
    public readonly Dictionary<string, InputLog> inputsAll = new(StringComparer.Ordinal);

    public readonly List<Weapon> weapons = [];
    public readonly List<HitBox> hitBoxes = [];
    public readonly List<HurtBox> hurtBoxes = [];

    // ---- The arena ----

    public readonly List<MovingPlatform> platforms = [];
    public readonly List<RespawnPoint> respawnPoints = [];

    // ---- What happens once, however often its frame runs ----

    /// <summary>Experience for hits, and those whose fall with their team the account has been paid for in this round.</summary>
    public readonly List<(int Frame, GameObj By, GameObj Victim, CharInfo? Earner, float Damage)> credits = new(1000);
    public readonly HashSet<string> paidFalls = new(StringComparer.Ordinal);
    /// <summary>What the player's fighters have lost in this round.</summary>
    public readonly List<Loss> losses = new(1000);
    /// <summary>The living effects of single events, and the first one under each key, which counts on after its end.</summary>
    public readonly List<removeOnRollback> effects = [];
    public readonly Dictionary<removeOnRollback.Key, removeOnRollback> dupeMap = [];

    public readonly List<CameraTarget> cameraTargets = [];
    /// <summary>A tour's notes of its objects, in the order in which they were taken, and texts kept for a frame ("120_0"), both of this round.</summary>
    public readonly List<FrameData> snaps = [];
    public readonly Dictionary<string, string> cmds = [];
}
