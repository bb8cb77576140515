namespace Strovia.Game.match;

/// <summary>
/// Stands in for screens that the game doesn't have yet: whoever comes to one of them finds himself in a fight between fighters of
/// chance.
/// </summary>
public sealed class Exhibition : Component
{
    private const int Arena = 1, Stage = 1, TeamSize = 2;

    private static readonly string[] screens = ["uiTitle", "uiWorldMap", "uiTeamSelect", "uiTeamStart"];

    /// <summary>Takes the names that nobody has taken.</summary>
    public static void RegisterTemplates()
    {
        foreach (string screen in screens)
            if (!Templates.Has(screen)) Templates.Register(screen, () => Build(screen));
    }

    private static Node Build(string name)
    {
        var screen = new Node(name);
        screen.Add<Exhibition>();
        return screen;
    }

    /// <summary>By now the last fight is gone, and the curtain is still closed.</summary>
    public override void OnStart()
    {
        List<string> fighters = [];
        for (int tier = 1; tier <= 4; tier++) Global.GetStarList(tier, fighters);
        new FightSetup(FightForm.Story, Stage, Draw(fighters))
        {
            Opponents = Draw(fighters), Arena = Arena, Difficulty = 0, Seed = Dice.Pictures.Next(int.MaxValue),
        }.Start();
        Destroy(node);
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
}
