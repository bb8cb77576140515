using System.Text.RegularExpressions;

namespace Strovia.Game.core;

/// <summary>Names are read by others, children too. So they are veiled where they are chosen, and where they are shown: not every game is honest.</summary>
public static class RudeWords
{
    private const char Inside = '*';

    /// <summary>Whole words, as many people have one in their names. Only those with a star are rude inside longer ones too.</summary>
    private static readonly Regex words = new(
        string.Join('|', ContentFiles.Lines("texts/rude.txt").Where(static w => w.Length > 0)
            .Select(static w => w[0] == Inside ? Regex.Escape(w[1..]) : $@"(?<!\p{{L}}){Regex.Escape(w)}(?!\p{{L}})")),
        RegexOptions.IgnoreCase | RegexOptions.CultureInvariant);

    /// <summary>Puts stars over every listed word.</summary>
    public static string Veil(string text) => words.Replace(text, static word => new string('*', word.Length));
}
