namespace Strovia.Desktop.Fighters;

/// <summary>Which clip stands for a name that the fight asks for (rig.md, chapter 9).</summary>
internal static class ClipNames
{
    private static readonly Dictionary<string, string> others = new()
    {
        ["attack"] = "punch", ["lowAttack"] = "lowKick", ["upper"] = "uppercut", ["skillX"] = "punch", ["skillY"] = "throwBall",
        ["jumpX"] = "jumpAttack", ["jumpY"] = "jumpAttack", ["jumpSuper"] = "super", ["suck"] = "throwBall", ["swipe"] = "punch",
        ["grab2"] = "grab", ["grab3"] = "grab", ["grabS"] = "grab", ["bossIntro"] = "intro", ["sidekickIntro"] = "intro",
        ["turn"] = "float", ["hurtDragon"] = "float",
    };

    public static Clip? Find(string name, Fighter fighter)
    {
        if (name == "win" && fighter.Win > 1) name += fighter.Win;
        if (Clip.Named(name, fighter.Stance) is { } clip) return clip;
        if (name.StartsWith("special")) return Clip.Named("punch", fighter.Stance);
        return others.TryGetValue(name, out string? other) ? Clip.Named(other, fighter.Stance) : null;
    }
}
