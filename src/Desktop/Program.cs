using System.Globalization;

namespace Strovia.Desktop;

internal static class Program
{
    private static int Main(string[] args)
    {
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
        using var window = new GameWindow();
        window.Run();
        return 0;
    }
}
