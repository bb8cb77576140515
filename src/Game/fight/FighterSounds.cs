namespace Strovia.Game.fight;

/// <summary>The names of what a fighter can be heard with, put together once so that a frame builds no texts.</summary>
public sealed class FighterSounds(string stem, string name)
{
    private static readonly string[] throws = ["grab", "grab2", "grab3", "grabS"];
    private static readonly string[] swooshes = ["swoosh0", "swoosh1", "swoosh2"], hits = ["hit0", "hit1", "hit2"];

    /// <summary>Of somebody who hasn't come in yet.</summary>
    public static readonly FighterSounds None = new("", "");

    private readonly string[] ofThrows = [.. throws.Select(t => stem + t)];
    private readonly string[] impacts = [stem + ".hit1", stem + ".hit2", stem + ".hit3"];

    public readonly string Super = stem + "Super", Upper = stem + "Upper", SkillX = stem + "skillX", SkillY = stem + "skillY";
    public readonly string JumpX = stem + "jumpX", JumpY = stem + "jumpY", JumpSuper = stem + "jumpSuper";
    public readonly string Evade = stem + "evade", Win = stem + "win", Death = stem + "death";
    public readonly string Announcer = "announcer" + name;

    /// <summary>The voice of a throw; an unknown one sounds like the plain throw.</summary>
    public string Throw(string grabAnim) => ofThrows[Math.Max(0, Array.IndexOf(throws, grabAnim))];

    /// <summary>What he strikes with, as it sounds on his opponent.</summary>
    public string Impact(int number) => impacts[number % impacts.Length];

    /// <summary>One of three. The draw is part of the fight, heard or not.</summary>
    public static string Swoosh() => swooshes[Common.Rnd(3)];
    public static string Hit() => hits[Common.Rnd(3)];
}
