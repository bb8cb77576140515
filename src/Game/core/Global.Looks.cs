namespace Strovia.Game.core;

/// <summary>The looks that fighters take on for a while. An object's own look is told apart by not being in <see cref="matList"/>.</summary>
public partial class Global
{
    private const float CritShare = 0.45f;

    public static readonly Rgba shadowCloneColor = new(0.3f, 0.2f, 0.4f);

    public static readonly Look materialDefault = new("default", Rgba.White);
    public static readonly Look materialHit = new("hit", Rgba.White, 1);
    public static readonly Look materialImmune = new("immune", Rgba.White, 0.5f);
    /// <summary>Whoever has to watch.</summary>
    public static readonly Look materialShade = new("shade", Rgba.Hex("#160E3C"), 0.72f);
    public static readonly Look materialNamelessSpawn = new("namelessSpawn", shadowCloneColor, 1);

    private static readonly Look[] crits =
    [
        Crit(1, "#FF8A2B"), Crit(2, "#7BE04A"), Crit(3, "#8FE8FF"), Crit(4, "#FFF15C"), Crit(5, "#FF5FD2"), Crit(6, "#6B4BD8"),
    ];

    /// <summary>By element, 1 to 6.</summary>
    public static readonly Look?[] materialCrit = [null, .. crits];

    /// <summary>By team: the player's clones are blue, all others red.</summary>
    public static readonly Look[] materialShadowClone = ShadowClones();

    /// <summary>Looks that give way to a tint. The absorbing shield adds its own.</summary>
    public static readonly List<Look> matList = [.. crits, materialDefault, materialImmune, materialNamelessSpawn, materialHit];

    private const int OtherColours = 3;

    /// <summary>
    /// Nobody meets himself in the same clothes: whoever comes after others who wear them has colours of his own, and his id says which. All
    /// machines see the same.
    /// </summary>
    /// <param name="before">Ids or team entries of those who keep theirs; one player's fighter counts once.</param>
    public static string WornAfter(string id, IEnumerable<string?> before)
    {
        int same = id == "" ? 0 : before.Distinct().Count(other => other?.Split(' ')[0] == id);
        return same == 0 ? id : $"{id}:other{Math.Min(same, OtherColours)}";
    }

    /// <summary>
    /// What somebody of one side of the match wears: his team's choice, and the other side isn't taken for the first, nor for those of the player's
    /// team who look on.
    /// </summary>
    public static string WornIn(int side, string id) => side == 1 ? id : WornAfter(id,
        isCoop ? teamListCoop : isPVP ? Enumerable.Range(0, 3).Select(static i => teamListPVP[1, i])
            : isStory ? teamListGame[1].Concat(teamListStory) : teamListGame[1]);

    private static Look Crit(int element, string colour) => new($"crit{element}", Rgba.Hex(colour), CritShare);

    private static Look[] ShadowClones()
    {
        Look own = new("shadowClone1", Rgba.Hex("#2A2080"), 0.8f), other = new("shadowClone2", Rgba.Hex("#5A1350"), 0.8f);
        return [own, own, .. Enumerable.Repeat(other, 9)];
    }
}
