namespace Strovia.Game.fight;

/// <summary>Numbers of the characters. The table in <see cref="MoveScripts"/> says whose they are.</summary>
public partial class GameObj
{
    /// <summary>The character number for the name of a fighter or its template; 0 for other names.</summary>
    public static int GetCharNo(string name) => MoveScripts.FindCharNo(name.StartsWith("char", StringComparison.Ordinal) ? name.AsSpan(4) : name);

    /// <summary>The script with the fighter's moves and special traits; null for objects without moves.</summary>
    internal MoveScript? Script => MoveScripts.Get(charNo);

    private bool HasQuirk(Quirk quirk) => HasQuirk(quirk, state);
    private protected bool HasQuirk(Quirk quirk, int state) => Script is { } script && (script.GetQuirks(state) & quirk) != 0;

    public const int CH_SHISHIMA = 1;
    public const int CH_PAULINE = 2;
    public const int CH_GLADIUS = 3;
    public const int CH_OTUS = 4;
    public const int CH_DUBERRY = 5;
    public const int CH_BILD = 6;
    public const int CH_GOU = 7;
    public const int CH_REDOZ = 8;
    public const int CH_NAMELESS = 9;
    public const int CH_CHARLOTTE = 10;
    public const int CH_STEVE = 11;
    public const int CH_ARAKNIS = 12;
    public const int CH_EXECUTOR = 13;
    public const int CH_SALT = 14;
    public const int CH_HAMLET = 15;
    public const int CH_SLITHER = 16;
    public const int CH_RIZADIZUZ = 17;
    public const int CH_QUEEN = 18;
    public const int CH_VUDAD = 19;
    public const int CH_FLINT = 20;
    public const int CH_SCARLETT = 21;
    public const int CH_CLEMENTINE = 22;
    public const int CH_RATKING = 23;
    public const int CH_REVODUVA = 24;
    public const int CH_POLAR = 25;
    public const int CH_SHADOW = 26;
    public const int CH_EMPEROR = 27;
    public const int CH_CONTESTANT = 28;
    public const int CH_JENNIFER = 29;
    public const int CH_WILLOW = 30;
    public const int CH_RUSTY = 31;
    public const int CH_APRIL = 32;
    public const int CH_HANGER = 33;
    public const int CH_SUPERVISOR = 34;
    public const int CH_DAVOZ = 35;
    public const int CH_ALPHA = 36;
    public const int CH_PAUL = 37;
    public const int CH_ANGELICA = 38;
    public const int CH_BENNY = 39;
    public const int CH_SIMON = 40;
    public const int CH_DAISY = 41;
    public const int CH_JOE = 42;
    public const int CH_BOUNCER = 43;
    public const int CH_MCDOOGLE = 44;
    public const int CH_DAMIEN = 45;
    public const int CH_ZAMBAR = 46;
    public const int CH_BETTY = 47;
    public const int CH_SIFU = 48;
    public const int CH_MESSENGER = 49;
    public const int CH_BUFFY = 50;
    public const int CH_BALOR = 51;
    public const int CH_OBOY = 52;
    public const int CH_OBSIDION = 53;
    public const int CH_RAVEN = 54;
    public const int CH_BISON = 55;
    public const int CH_CLEMSPAWN = 56;
    public const int CH_BALORSPAWN = 57;
    public const int CH_MESSENGERSPAWN = 58;
    public const int CH_CALCULATOR = 59;
    public const int CH_ZIDIDEZODO = 60;
    public const int CH_COSMO = 61;
    public const int CH_BEADLE = 62;
    public const int CH_DELIVERON = 63;
    public const int CH_VOODOO = 64;
    public const int CH_CROW = 65;
    public const int CH_INFERNUS = 66;
    public const int CH_BLOODCAGE = 67;
    public const int CH_ROYAL = 68;
    public const int CH_AUTUMN = 69;
    public const int CH_VEDARI = 70;
    public const int CH_VIZARIZO = 71;
    public const int CH_DUDUZO = 72;
    public const int CH_ZARURAR = 73;
    public const int CH_VEDIVAZAR = 74;
    public const int CH_PRAWN = 75;
    public const int CH_HAMMER = 76;
    public const int CH_VOVAD = 77;
    public const int CH_ZIVID = 78;
    public const int CH_EXILE = 79;
    public const int CH_A5 = 80;
}
