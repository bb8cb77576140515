using static Strovia.Game.fight.GameObj;

namespace Strovia.Game.movescripts;

/// <summary>Which character has which moves. Summoned ones share those of their masters.</summary>
public static class MoveScripts
{
    private static readonly MoveScript[] byCharacter = Arrange(new()
    {
        [CH_SHISHIMA] = new Shishima(),
        [CH_PAULINE] = new Pauline(),
        [CH_GLADIUS] = new Gladius(),
        [CH_OTUS] = new Otus(),
        [CH_DUBERRY] = new Duberry(),
        [CH_BILD] = new Bild(),
        [CH_GOU] = new Gou(),
        [CH_REDOZ] = new Redoz(),
        [CH_NAMELESS] = new Nameless(),
        [CH_CHARLOTTE] = new Charlotte(),
        [CH_STEVE] = new Steve(),
        [CH_ARAKNIS] = new Araknis(),
        [CH_EXECUTOR] = new Executor(),
        [CH_SALT] = new Salt(),
        [CH_HAMLET] = new Hamlet(),
        [CH_SLITHER] = new Slither(),
        [CH_RIZADIZUZ] = new Rizadizuz(),
        [CH_QUEEN] = new Queen(),
        [CH_VUDAD] = new Vudad(),
        [CH_FLINT] = new Flint(),
        [CH_SCARLETT] = new Scarlett(),
        [CH_CLEMENTINE] = new Clementine(),
        [CH_RATKING] = new RatKing(),
        [CH_REVODUVA] = new Revoduva(),
        [CH_POLAR] = new Polar(),
        [CH_SHADOW] = new Shadow(),
        [CH_EMPEROR] = new Emperor(),
        [CH_CONTESTANT] = new Contestant(),
        [CH_JENNIFER] = new Jennifer(),
        [CH_WILLOW] = new Willow(),
        [CH_RUSTY] = new Rusty(),
        [CH_APRIL] = new April(),
        [CH_HANGER] = new Hanger(),
        [CH_SUPERVISOR] = new Supervisor(),
        [CH_DAVOZ] = new Davoz(),
        [CH_ALPHA] = new Alpha(),
        [CH_PAUL] = new Paul(),
        [CH_ANGELICA] = new Angelica(),
        [CH_BENNY] = new Benny(),
        [CH_SIMON] = new Simon(),
        [CH_DAISY] = new Daisy(),
        [CH_JOE] = new Joe(),
        [CH_BOUNCER] = new Bouncer(),
        [CH_MCDOOGLE] = new McDoogle(),
        [CH_DAMIEN] = new Damien(),
        [CH_ZAMBAR] = new Zambar(),
        [CH_BETTY] = new Betty(),
        [CH_SIFU] = new Sifu(),
        [CH_MESSENGER] = new Messenger(),
        [CH_BUFFY] = new Buffy(),
        [CH_BALOR] = new Balor(),
        [CH_OBOY] = new OBoy(),
        [CH_OBSIDION] = new Obsidion(),
        [CH_RAVEN] = new Raven(),
        [CH_BISON] = new Bison(),
        [CH_CLEMSPAWN] = new Zambar(),
        [CH_BALORSPAWN] = new BalorSpawn(),
        [CH_MESSENGERSPAWN] = new Messenger(),
        [CH_CALCULATOR] = new Calculator(),
        [CH_ZIDIDEZODO] = new Zididezodo(),
        [CH_COSMO] = new Cosmo(),
        [CH_BEADLE] = new Beadle(),
        [CH_DELIVERON] = new Deliveron(),
        [CH_VOODOO] = new Voodoo(),
        [CH_CROW] = new Crow(),
        [CH_INFERNUS] = new Infernus(),
        [CH_BLOODCAGE] = new Zambar(),
        [CH_ROYAL] = new Royal(),
        [CH_AUTUMN] = new Autumn(),
        [CH_VEDARI] = new Vedari(),
        [CH_VIZARIZO] = new Vizarizo(),
        [CH_DUDUZO] = new Duduzo(),
        [CH_ZARURAR] = new Zarurar(),
        [CH_VEDIVAZAR] = new Zarurar(),
        [CH_PRAWN] = new Prawn(),
        [CH_HAMMER] = new Hammer(),
        [CH_VOVAD] = new Vovad(),
        [CH_ZIVID] = new Zivid(),
        [CH_A5] = new A5(),
    });

    /// <summary>Null for a character without moves.</summary>
    public static MoveScript Of(int charNo) => (uint)charNo < (uint)byCharacter.Length ? byCharacter[charNo] : null;

    private static MoveScript[] Arrange(Dictionary<int, MoveScript> scripts)
    {
        var all = new MoveScript[CH_A5 + 1];
        foreach ((int charNo, MoveScript script) in scripts) all[charNo] = script;
        return all;
    }
}
