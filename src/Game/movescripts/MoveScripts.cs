using static Strovia.Game.fight.GameObj;

namespace Strovia.Game.movescripts;

/// <summary>
/// All fighters with their names, numbers and moves. The numbers are declared in GameObj.Characters.cs and sent in checkpoints, so they must not
/// change.
/// </summary>
public static class MoveScripts
{
    /// <summary>Some summoned fighters share the moves of others. Another shape of a fighter has the same number.</summary>
    private static readonly (string Name, int Number, MoveScript? Moves)[] characters =
    [
        ("Shishima", CH_SHISHIMA, new Shishima()),
        ("Pauline", CH_PAULINE, new Pauline()),
        ("Gladius", CH_GLADIUS, new Gladius()),
        ("Otus", CH_OTUS, new Otus()),
        ("Duberry", CH_DUBERRY, new Duberry()),
        ("Bild", CH_BILD, new Bild()),
        ("Gou", CH_GOU, new Gou()),
        ("Redoz", CH_REDOZ, new Redoz()),
        ("Nameless", CH_NAMELESS, new Nameless()),
        ("Charlotte", CH_CHARLOTTE, new Charlotte()),
        ("Steve", CH_STEVE, new Steve()),
        ("Araknis", CH_ARAKNIS, new Araknis()),
        ("Executor", CH_EXECUTOR, new Executor()),
        ("Salt", CH_SALT, new Salt()),
        ("Hamlet", CH_HAMLET, new Hamlet()),
        ("Slither", CH_SLITHER, new Slither()),
        ("Rizadizuz", CH_RIZADIZUZ, new Rizadizuz()),
        ("Queen", CH_QUEEN, new Queen()),
        ("QueenDragon", CH_QUEEN, null),
        ("Vudad", CH_VUDAD, new Vudad()),
        ("Flint", CH_FLINT, new Flint()),
        ("Scarlett", CH_SCARLETT, new Scarlett()),
        ("Clementine", CH_CLEMENTINE, new Clementine()),
        ("RatKing", CH_RATKING, new RatKing()),
        ("Revoduva", CH_REVODUVA, new Revoduva()),
        ("Polar", CH_POLAR, new Polar()),
        ("Shadow", CH_SHADOW, new Shadow()),
        ("ShadowClone", CH_SHADOW, null),
        ("Emperor", CH_EMPEROR, new Emperor()),
        ("Contestant", CH_CONTESTANT, new Contestant()),
        ("Jennifer", CH_JENNIFER, new Jennifer()),
        ("Willow", CH_WILLOW, new Willow()),
        ("Rusty", CH_RUSTY, new Rusty()),
        ("April", CH_APRIL, new April()),
        ("Hanger", CH_HANGER, new Hanger()),
        ("Supervisor", CH_SUPERVISOR, new Supervisor()),
        ("Davoz", CH_DAVOZ, new Davoz()),
        ("Alpha", CH_ALPHA, new Alpha()),
        ("Paul", CH_PAUL, new Paul()),
        ("Angelica", CH_ANGELICA, new Angelica()),
        ("Benny", CH_BENNY, new Benny()),
        ("Simon", CH_SIMON, new Simon()),
        ("Daisy", CH_DAISY, new Daisy()),
        ("Joe", CH_JOE, new Joe()),
        ("Bouncer", CH_BOUNCER, new Bouncer()),
        ("McDoogle", CH_MCDOOGLE, new McDoogle()),
        ("Damien", CH_DAMIEN, new Damien()),
        ("Zambar", CH_ZAMBAR, new Zambar()),
        ("Betty", CH_BETTY, new Betty()),
        ("Sifu", CH_SIFU, new Sifu()),
        ("Messenger", CH_MESSENGER, new Messenger()),
        ("Buffy", CH_BUFFY, new Buffy()),
        ("BalorSpawn", CH_BALORSPAWN, new BalorSpawn()),
        ("Balor", CH_BALOR, new Balor()),
        ("OBoy", CH_OBOY, new OBoy()),
        ("Obsidion", CH_OBSIDION, new Obsidion()),
        ("Raven", CH_RAVEN, new Raven()),
        ("Bison", CH_BISON, new Bison()),
        ("ClemSpawn", CH_CLEMSPAWN, new ClemSpawn()),
        ("MessSpawn", CH_MESSENGERSPAWN, new MessSpawn()),
        ("Calculator", CH_CALCULATOR, new Calculator()),
        ("Zididezodo", CH_ZIDIDEZODO, new Zididezodo()),
        ("Cosmo", CH_COSMO, new Cosmo()),
        ("Beadle", CH_BEADLE, new Beadle()),
        ("Deliveron", CH_DELIVERON, new Deliveron()),
        ("Voodoo", CH_VOODOO, new Voodoo()),
        ("Crow", CH_CROW, new Crow()),
        ("Infernus", CH_INFERNUS, new Infernus()),
        ("Bloodcage", CH_BLOODCAGE, new Bloodcage()),
        ("Royal", CH_ROYAL, new Royal()),
        ("Autumn", CH_AUTUMN, new Autumn()),
        ("Vedari", CH_VEDARI, new Vedari()),
        ("Vizarizo", CH_VIZARIZO, new Vizarizo()),
        ("Duduzo", CH_DUDUZO, new Duduzo()),
        ("Zarurar", CH_ZARURAR, new Zarurar()),
        ("VediVazar", CH_VEDIVAZAR, new VediVazar()),
        ("Prawn", CH_PRAWN, new Prawn()),
        ("Hammer", CH_HAMMER, new Hammer()),
        ("Vovad", CH_VOVAD, new Vovad()),
        ("Zivid", CH_ZIVID, new Zivid()),
        ("A5", CH_A5, new A5()),
        ("Exile", CH_EXILE, null),
    ];

    private static readonly MoveScript?[] scriptsByNumber = IndexByNumber();
    private static readonly Dictionary<string, int>.AlternateLookup<ReadOnlySpan<char>> numbersByName =
        characters.ToDictionary(c => c.Name, c => c.Number, StringComparer.Ordinal).GetAlternateLookup<ReadOnlySpan<char>>();

    /// <summary>Null for a fighter without moves.</summary>
    public static MoveScript? Get(int charNo) => (uint)charNo < (uint)scriptsByNumber.Length ? scriptsByNumber[charNo] : null;

    /// <summary>0 for an unknown name. A skin has the number of its fighter.</summary>
    internal static int FindCharNo(ReadOnlySpan<char> name)
    {
        int skinStart = name.IndexOf('_');
        return numbersByName.TryGetValue(skinStart < 0 ? name : name[..skinStart], out int number) ? number : 0;
    }

    private static MoveScript?[] IndexByNumber()
    {
        var scripts = new MoveScript?[characters.Max(c => c.Number) + 1];
        foreach ((_, int number, MoveScript? moves) in characters) scripts[number] ??= moves;
        return scripts;
    }
}
