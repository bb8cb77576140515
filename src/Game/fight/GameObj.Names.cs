namespace Strovia.Game.fight;

public partial class GameObj
{
    /// <summary>
    /// How a fighter's name begins, in the order in which the beginnings are tried: "Pauline" before "Paul", a boss's spawn before the boss.
    /// </summary>
    private static readonly (string Name, int Number)[] characters =
    [
        ("Shishima", CH_SHISHIMA), ("Pauline", CH_PAULINE), ("Gladius", CH_GLADIUS), ("Otus", CH_OTUS), ("Duberry", CH_DUBERRY),
        ("Bild", CH_BILD), ("Gou", CH_GOU), ("Redoz", CH_REDOZ), ("Nameless", CH_NAMELESS), ("Charlotte", CH_CHARLOTTE),
        ("Steve", CH_STEVE), ("Araknis", CH_ARAKNIS), ("Executor", CH_EXECUTOR), ("Salt", CH_SALT), ("Hamlet", CH_HAMLET),
        ("Slither", CH_SLITHER), ("Rizadizuz", CH_RIZADIZUZ), ("Queen", CH_QUEEN), ("Vudad", CH_VUDAD), ("Flint", CH_FLINT),
        ("Scarlett", CH_SCARLETT), ("Clementine", CH_CLEMENTINE), ("RatKing", CH_RATKING), ("Revoduva", CH_REVODUVA),
        ("Polar", CH_POLAR), ("Shadow", CH_SHADOW), ("Emperor", CH_EMPEROR), ("Contestant", CH_CONTESTANT), ("Jennifer", CH_JENNIFER),
        ("Willow", CH_WILLOW), ("Rusty", CH_RUSTY), ("April", CH_APRIL), ("Hanger", CH_HANGER), ("Supervisor", CH_SUPERVISOR),
        ("Davoz", CH_DAVOZ), ("Alpha", CH_ALPHA), ("Paul", CH_PAUL), ("Angelica", CH_ANGELICA), ("Benny", CH_BENNY),
        ("Simon", CH_SIMON), ("Daisy", CH_DAISY), ("Joe", CH_JOE), ("Bouncer", CH_BOUNCER), ("McDoogle", CH_MCDOOGLE),
        ("Damien", CH_DAMIEN), ("Zambar", CH_ZAMBAR), ("Betty", CH_BETTY), ("Sifu", CH_SIFU), ("Messenger", CH_MESSENGER),
        ("Buffy", CH_BUFFY), ("BalorSpawn", CH_BALORSPAWN), ("Balor", CH_BALOR), ("OBoy", CH_OBOY), ("Obsidion", CH_OBSIDION),
        ("Raven", CH_RAVEN), ("Bison", CH_BISON), ("ClemSpawn", CH_CLEMSPAWN), ("MessSpawn", CH_MESSENGERSPAWN),
        ("Calculator", CH_CALCULATOR), ("Zidide", CH_ZIDIDEZODO), ("Cosmo", CH_COSMO), ("Beadle", CH_BEADLE), ("Deliver", CH_DELIVERON),
        ("Voodoo", CH_VOODOO), ("Crow", CH_CROW), ("Infernus", CH_INFERNUS), ("Bloodcage", CH_BLOODCAGE), ("Royal", CH_ROYAL),
        ("Autumn", CH_AUTUMN), ("Vedari", CH_VEDARI), ("Vizarizo", CH_VIZARIZO), ("Duduzo", CH_DUDUZO), ("Zarurar", CH_ZARURAR),
        ("VediVazar", CH_VEDIVAZAR), ("Prawn", CH_PRAWN), ("Hammer", CH_HAMMER), ("Vovad", CH_VOVAD), ("Zivid", CH_ZIVID),
        ("A5", CH_A5), ("Exile", CH_EXILE),
    ];

    /// <summary>The character number for the name of a fighter or of his template; 0 for anybody else.</summary>
    public static int GetCharNo(string name)
    {
        ReadOnlySpan<char> id = name;
        if (id.StartsWith("char")) id = id[4..];
        foreach ((string start, int number) in characters)
            if (id.StartsWith(start)) return number;
        return 0;
    }
}
