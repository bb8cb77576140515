namespace Strovia.Game.match;

/// <summary>
/// Fights between fighters of chance, one after the other: what there is to play as long as the game has no title to come back to.
/// This screen stands between two of them and says how the last one ended.
/// </summary>
public sealed class Exhibition : Component
{
    public const string Screen = "uiExhibition";
    private const int Arena = 1, Stage = 1, TeamSize = 2;
    private const double ShownSeconds = 2;

    /// <summary>Name of the screen that the last fight asked for.</summary>
    private static string wanted = "";

    public static void RegisterTemplate() => Templates.Register(Screen, Build);

    /// <summary>The screen that stands in for a missing one.</summary>
    public static string InPlaceOf(string screen)
    {
        wanted = screen;
        return Screen;
    }

    public static void Begin() => NextFight().Start();

    public override void OnStart() => LaterReal(this, ShownSeconds, GoOn);

    private void GoOn()
    {
        NextFight().Prepare();
        uiFade.fadeAndLoad("uiGame", "stage" + Arena, node, null, null, null);
    }

    private static FightSetup NextFight()
    {
        List<string> fighters = [];
        for (int tier = 1; tier <= 4; tier++) Global.GetStarList(tier, fighters);
        return new(FightForm.Story, Stage, Draw(fighters))
        {
            Opponents = Draw(fighters), Arena = Arena, Seed = Dice.Pictures.Next(int.MaxValue), Difficulty = 0,
        };
    }

    private static string[] Draw(List<string> fighters)
    {
        var team = new string[TeamSize];
        for (int i = 0; i < TeamSize; i++)
        {
            int at = Dice.Pictures.Next(fighters.Count);
            team[i] = fighters[at];
            fighters.RemoveAt(at);
        }
        return team;
    }

    private static Node Build()
    {
        string term = wanted is "uiWin" or "uiLose" ? wanted + "/txtHeader" : "Ready";
        Kit screen = Kit.Screen(Screen, hasCanvasChild: false);
        screen.Backdrop(Tones.Magic);
        screen.Giant("txtHeader", 640, 420, 1120, 170, Kit.Say(term), -2.7f);
        screen.Root.Add<Exhibition>();
        return screen.Root;
    }
}
