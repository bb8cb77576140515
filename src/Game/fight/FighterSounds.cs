namespace Strovia.Game.fight;

/// <summary>Names of a fighter's sounds, built once so that a frame allocates no strings.</summary>
public sealed class FighterSounds(string prefix, string name)
{
    private static readonly string[] throwClips = ["grab", "grab2", "grab3", "grabS"];
    private static readonly string[] swooshSounds = ["swoosh0", "swoosh1", "swoosh2"], hitSounds = ["hit0", "hit1", "hit2"];

    /// <summary>For a fighter who isn't set up yet.</summary>
    public static readonly FighterSounds None = new("", "");

    private readonly string[] throwSounds = [.. throwClips.Select(t => prefix + t)];
    private readonly string[] impactSounds = [prefix + ".hit1", prefix + ".hit2", prefix + ".hit3"];

    public readonly string Super = prefix + "Super", Uppercut = prefix + "Upper", SkillX = prefix + "skillX", SkillY = prefix + "skillY";
    public readonly string JumpX = prefix + "jumpX", JumpY = prefix + "jumpY", JumpSuper = prefix + "jumpSuper";
    public readonly string Evade = prefix + "evade", Win = prefix + "win", Death = prefix + "death";
    public readonly string Announcer = "announcer" + name;

    /// <summary>The voice of a throw; an unknown one sounds like the plain throw.</summary>
    public string GetThrow(string grabAnim) => throwSounds[Math.Max(0, Array.IndexOf(throwClips, grabAnim))];

    /// <summary>The sound of this fighter's hits.</summary>
    public string GetImpact(int variant) => impactSounds[variant % impactSounds.Length];

    /// <summary>One of three. The random draw is part of the fight, so it is made with or without sound.</summary>
    public static string PickSwoosh() => swooshSounds[Common.Rnd(3)];
    public static string PickHit() => hitSounds[Common.Rnd(3)];
}
