namespace Strovia.Tests.core;

/// <summary>A new player on a new device, with a log that tests can read.</summary>
internal sealed class TestSession : ILog, IDisposable
{
    public readonly List<string> Errors = [];
    private readonly ILog previousLog = Services.Log;
    private readonly IPrefs previousPrefs = Services.Prefs;

    public TestSession(IPrefs? prefs = null)
    {
        Services.Log = this;
        Restart(prefs ?? new MemoryPrefs());
        Global.mode = GameMode.None;
        Global.diffID = 0;
        Global.coinsEarn = 0;
        Global.itemList = [];
        Global.Server = new();
    }

    /// <summary>Restarts the program with these preferences.</summary>
    public void Restart(IPrefs prefs)
    {
        World.Reset();
        Services.Prefs = prefs;
        Global.Device = new();
        FileBasedPrefs.Accounts.Clear();
        Global.resetRecord(true);
        Global.acctLv = 1;
        Global.realtimeSinceStartup = (float)World.RealSeconds;
    }

    public void Info(string text) { }
    public void Error(string text) => Errors.Add(text);

    public void Dispose()
    {
        Services.Log = previousLog;
        Services.Prefs = previousPrefs;
        (Global.Device, Global.Server) = (new(), new());
        Global.resetRecord(true);
        Global.acctLv = 1;
        FileBasedPrefs.Accounts.Clear();
    }
}
