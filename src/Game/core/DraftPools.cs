namespace Strovia.Game.core;

/// <summary>Whom each kind of draft can bring.</summary>
public static class DraftPools
{
    private const string Rare = "rareDraft";

    private static readonly Dictionary<string, string[]> pools = ContentFiles.Lines("tables/drafts.txt")
        .Where(line => line.Length > 0 && line[0] != '#').Select(line => line.Split(' ')).ToDictionary(words => words[0], words => words[1..]);

    /// <summary>Nobody for an unknown kind.</summary>
    public static IReadOnlyList<string> Of(string kind) => pools.GetValueOrDefault(kind.StartsWith(Rare, StringComparison.Ordinal) ? Rare : kind) ?? [];
}
