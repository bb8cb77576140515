using System.Text.RegularExpressions;

namespace Strovia.Game.core;

/// <summary>
/// Masks rude words in players' names, since others, also children, read them. This is done where a name is chosen and again where it is shown,
/// because a modified game may skip the first.
/// </summary>
public static class RudeWords
{
    private const char Inside = '*';

    /// <summary>Matches whole words only, as many real names contain one. Entries with a star also match inside longer words.</summary>
    private static readonly Regex words = new(
        string.Join('|', ContentFiles.Lines("texts/rude.txt").Where(static w => w.Length > 0)
            .Select(static w => w[0] == Inside ? Regex.Escape(w[1..]) : $@"(?<!\p{{L}}){Regex.Escape(w)}(?!\p{{L}})")),
        RegexOptions.IgnoreCase | RegexOptions.CultureInvariant);

    /// <summary>Replaces every listed word with stars.</summary>
    public static string Veil(string text) => words.Replace(text, static word => new string('*', word.Length));
}
