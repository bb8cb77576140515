namespace Strovia.Game.core;

/// <summary>
/// Random numbers that come out the same for every player, and again when a frame is simulated a second time: the fight never asks
/// a generator, it reads a fixed table.
/// </summary>
public partial class Common
{
    private const int TableSize = 1000;

    /// <summary>The entries as hundredths, two digits each. Every fight depends on them: they never change.</summary>
    private const string Hundredths = """
        7285058164067997465806052741207009617309500296635092099590296930568730937764278481532790640893231994
        6507516969727171813784263471585693559432921945233319912251957217481773566191471393284497507968298208
        2159084903459177030575686238786512855782512218446808544987850008261507829843490309535540412650166575
        4381683986879977504510316664628634398957919194130170258651746467414301375376309320112352213629112415
        3138926972266407538637779944246380133823585088389617849297527706316550817154626238376993365551200129
        9438513584924760698949188468295090963347132169142467197403532793926387105301160782837535845923169192
        0423295407427940978499722248853152119339800480239109693960221835624611716503313855739875598006250357
        6627079154800893830039205533618600304072992328550103348078270312138006300860483862716879082293343569
        3443004310749343684208253819433343544290174321776929149898780041565888567271763879134189555329384281
        8951314271762140334821433010342481136875021481624749866207703136302496605713359820596902578775918342
        7289758653839237416250236416927040809876595141478323729307795280539157032560097316135433846715511187
        7411614793315769962436876894861619746807688453754450525698513423694227322477630868655765679518855102
        9023656784521031829125577138112523958193907336135786681419585515815119102716715993297553347109452965
        4101688659444840801134203315715354412124432080786150682041013352282593298699321130802018366939871718
        5133640586536543242501487511929596181407769490511200172425824489737419144057989093718572445670223511
        8944205337407881838258620663857296312316269188311414459459935747823843606058101111258612558682902213
        3405994549146158549260722855710848795638264511771819111523550041041887667103161283670071169591840933
        7643603330542025188165170465727140198846844411399501659299056988996747321513994308199651432329777600
        9032039949151066888739340892389191699261852666296491659216108021240192017195024508265726720655159933
        4285832851040249344880012961402467021327902589276396975553464336833908589211701560565878460918431314
        """;

    public static readonly double[] rndList = FillTable();

    public static ref int rndID => ref Global.Match.rndID;

    /// <summary>
    /// Draws where nobody has to agree: menus, prizes, the first cursor of a fighter. Keep its state with a recorded fight,
    /// and give it back before a repetition. What only pictures need comes from <see cref="Dice.Pictures"/>.
    /// </summary>
    public static Dice dice = Dice.Random();

    public static int RndReal(int range) => dice.Next(range);

    public static void setRndID(int value) => rndID = value;

    public static int Rnd(int range) => (int)(NextEntry() * range);

    public static float Rnd(float range) => FixedMath.Snap((float)NextEntry() * range);

    /// <summary>
    /// Draws for one object. Unless the match is asynchronous the cursor stands still and the game frame moves through the table,
    /// so two such draws in one frame are equal.
    /// </summary>
    public static int Rnd(int range, GameObj obj)
    {
        double entry = EntryFor(obj, 0);
        return (int)(Global.isAsync ? entry * range : entry * range + 0.001f);      // 0.29 * 100 is a little less than 29
    }

    public static float Rnd(float range, GameObj obj)
    {
        double entry = EntryFor(obj, 0);
        return Global.isAsync ? (float)(entry * range) : FixedMath.Snap((float)entry * range);
    }

    /// <summary>The offset parts draws that one object makes in the same frame.</summary>
    public static float Rnd(float range, GameObj obj, int offset)
    {
        float value = (float)EntryFor(obj, offset) * range;
        return Global.isAsync ? value : FixedMath.Snap(value);
    }

    private static double NextEntry() => rndList[rndID = Index(rndID + 1)];

    private static double EntryFor(GameObj obj, int offset)
    {
        if (obj.rndID < 0) obj.rndID = -obj.rndID;
        if (!Global.isAsync) return rndList[Index(offset + obj.rndID + Global.gameFrame)];
        obj.rndID = Index(obj.rndID + 1);
        return rndList[Index(obj.rndID + offset)];
    }

    /// <summary>Cursors also arrive from other players: any number leads to an entry.</summary>
    private static int Index(int cursor) => (cursor % TableSize + TableSize) % TableSize;

    private static double[] FillTable()
    {
        var table = new double[TableSize];
        int digits = 0;
        foreach (char c in Hundredths)
            if (char.IsAsciiDigit(c)) table[digits++ / 2] = table[(digits - 1) / 2] * 10 + (c - '0');
        for (int i = 0; i < TableSize; i++) table[i] /= 100.0;
        return table;
    }
}
