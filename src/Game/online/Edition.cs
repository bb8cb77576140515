using System.Reflection;
using System.Security.Cryptography;
using System.Text;

namespace Strovia.Game.online;

/// <summary>
/// A short word for the rules of the fight. Two games have the same one when their fights are made of the same code and the same tables,
/// wherever and on whatever system they were built: only then do both sides see the same fight.
/// </summary>
public static class Edition
{
    private const int Letters = 8;

    /// <summary>Tables that the fight reads. The other content is how it looks and sounds, and may differ.</summary>
    private static readonly string[] tables =
    [
        "look/arenas.txt", "look/effects.txt", "look/fighters.tsv", "look/projectiles.txt", "tables/fighters.txt",
        "tables/items.txt", "tables/projectiles.txt", "tables/roster.txt", "tables/stages.txt",
    ];

    public static readonly string Word = Hash(string.Join('\n', CodeHashes().Concat(tables.SelectMany(ContentFiles.Lines))));

    /// <summary>Those with the same one meet in a lobby.</summary>
    public static string Lobby => uiLobbyFusion.CUSTOM_LOBBY_NAME + Word;

    private static string Hash(string text) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(text)))[..Letters];

    /// <summary>One for each file, in an order that doesn't depend on the disk.</summary>
    private static IEnumerable<string> CodeHashes() =>
        typeof(Edition).Assembly.GetCustomAttributes<AssemblyMetadataAttribute>().First(static a =>
            a.Key == "Rules").Value!.Split(' ').Order(StringComparer.Ordinal);
}
