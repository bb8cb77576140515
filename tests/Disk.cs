namespace Strovia.Tests;

/// <summary>Preferences that know what is on the disk when the program is killed.</summary>
internal sealed class Disk : MemoryPrefs
{
    private Dictionary<string, object> written = [];

    public override void Flush() => written = new(values);

    /// <summary>What the next start finds, or another computer to which the folder was copied.</summary>
    public Disk AfterKilling()
    {
        var found = new Disk { written = written };
        foreach ((string key, object value) in written) found.values[key] = value;
        return found;
    }
}
