namespace Strovia.Tests;

/// <summary>Preferences that remember what was written to the disk, for tests in which the game is killed.</summary>
internal sealed class Disk : MemoryPrefs
{
    private Dictionary<string, object> written = [];

    public override void Flush() => written = new(values);

    /// <summary>The preferences after a restart, or on another computer to which the folder was copied.</summary>
    public Disk AfterKilling()
    {
        var found = new Disk { written = written };
        foreach ((string key, object value) in written) found.values[key] = value;
        return found;
    }
}
