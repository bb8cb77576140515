namespace Strovia.Game.core;

/// <summary>
/// Coins are gained and spent on several devices of one account, also while none hears of the others. So each counts its own part (a PN-counter):
/// beside a sum, which is all that older games and servers read, the record has a column of each device, such as "coinsAdded@1f3c5a70". It only grows,
/// and only its device adds to it, so of two copies the higher is the newer. What no column explains was there before them, or an older game has added
/// it, and of that too the higher counts.
/// </summary>
public static class DeviceColumns
{
    private const char Mark = '@';
    /// <summary>What further devices add counts like that of older games, so no record grows without end.</summary>
    private const int MostDevices = 40;
    private static readonly string[] sums = [PlayerRecord.CoinsAdded, PlayerRecord.CoinsUsed];

    /// <summary>A sum or one of its columns: it means nothing in the record of another account.</summary>
    public static bool Has(string key) => Array.Exists(sums, sum => key == sum || IsColumn(sum, key));

    private static bool IsColumn(string sum, string key) => key.Length > sum.Length && key[sum.Length] == Mark && key.StartsWith(sum, StringComparison.Ordinal);

    /// <param name="first">The sum, if the record has none yet.</param>
    public static void Add(FileBasedPrefsSaveFileModel record, string sum, string device, long amount, int first = 0)
    {
        record.UpdateOrAddData(sum, Limited((int)record.GetValueFromKey(sum, first) + amount));
        string column = sum + Mark + device;
        if (amount != 0 && (record.HasKeyFromObject(column, 0) || record.IntData.Count(i => IsColumn(sum, i.K)) < MostDevices))
            record.UpdateOrAddData(column, Limited((int)record.GetValueFromKey(column, 0) + amount));
    }

    /// <summary>Adds up anew what two copies of a record know.</summary>
    /// <param name="best">Has the columns of both already.</param>
    public static void AddUp(FileBasedPrefsSaveFileModel best, FileBasedPrefsSaveFileModel one, FileBasedPrefsSaveFileModel other)
    {
        foreach (string sum in sums)
            if (best.HasKeyFromObject(sum, 0)) best.UpdateOrAddData(sum, Limited(Math.Max(Unexplained(one, sum), Unexplained(other, sum)) + Explained(best, sum)));
    }

    private static long Explained(FileBasedPrefsSaveFileModel record, string sum) => record.IntData.Where(i => IsColumn(sum, i.K)).Sum(static i => (long)i.V);
    private static long Unexplained(FileBasedPrefsSaveFileModel record, string sum) => (int)record.GetValueFromKey(sum, 0) - Explained(record, sum);
    private static int Limited(long number) => (int)Math.Clamp(number, int.MinValue, int.MaxValue);
}
