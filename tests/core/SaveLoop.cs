using Xunit.Runner.InProc.SystemConsole;

namespace Strovia.Tests.core;

/// <summary>
/// Entry point of the test program. Called as "Strovia.Tests save FILE" it saves as fast as it can and prints a number after each save, until it is
/// killed.
/// </summary>
internal static class SaveLoop
{
    private static async Task<int> Main(string[] args)
    {
        if (args is not ["save", string file]) return await ConsoleRunner.Run(args);
        Services.Log = new ErrorLog();
        Services.Prefs = new FilePrefs(file);
        Global.loadRecord("7", false);
        while (true)
        {
            Global.coinsAdded++;
            Global.saveRecord("7", false);
            Console.Out.WriteLine(Global.coinsAdded);
        }
    }

    private sealed class ErrorLog : ILog
    {
        public void Info(string text) { }
        public void Error(string text) => Console.Error.WriteLine(text);
    }
}
