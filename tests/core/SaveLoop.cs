namespace Strovia.Tests;

/// <summary>Saves as fast as it can and says after each save which one it was, until somebody kills it.</summary>
internal static class SaveLoop
{
    private static void Main(string[] args)
    {
        Services.Log = new Quiet();
        Services.Prefs = new FilePrefs(args[0]);
        Global.coinsAdded = 0;
        Global.loadRecord("7", false);
        while (true)
        {
            Global.coinsAdded++;
            Global.saveRecord("7", false);
            Console.Out.WriteLine(Global.coinsAdded);
        }
    }

    private sealed class Quiet : ILog
    {
        public void Line(string text) { }
        public void Error(string text) => Console.Error.WriteLine(text);
    }
}
