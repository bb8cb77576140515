namespace Strovia.Engine;

/// <summary>
/// A list that anybody may write into and everybody gets. It never grows so long that a line can't carry it: then each address has as many bytes of
/// it, and there the short entries come first, so whoever says as little as a game does is still seen.
/// </summary>
public static class FairShare
{
    private const int LongestList = 128 << 10;

    public static IEnumerable<T> Of<T>(IReadOnlyCollection<T> all, Func<T, string> address, Func<T, int> bytes)
    {
        if (all.Sum(bytes) <= LongestList) return all;
        int length = 0;
        return all.GroupBy(address).SelectMany(own =>
        {
            int sum = 0;
            return own.OrderBy(bytes).Select(one => (Entry: one, Sum: sum += bytes(one)));
        }).OrderBy(static one => one.Sum).Select(static one => one.Entry).TakeWhile(one => (length += bytes(one)) <= LongestList);
    }
}
