using System.Globalization;

namespace Strovia.Desktop;

internal static class Program
{
    private static int Main(string[] args)
    {
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
        if (args is ["fight", ..]) return Strovia.Game.match.FightRunner.Run(args);
        using var window = new GameWindow();
        window.Run();
        return 0;
    }
}
