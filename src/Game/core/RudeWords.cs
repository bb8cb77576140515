namespace Strovia.Game.core;

/// <summary>Names are read by others, children too. So they are veiled where they are chosen, and where they are shown: not every game is honest.</summary>
public static class RudeWords
{
    private static readonly string[] words = [.. ContentFiles.Lines("texts/rude.txt").Where(w => w.Length > 0)];

    /// <summary>Puts stars over every listed word, wherever it stands.</summary>
    public static string Veil(string text) =>
        words.Aggregate(text, static (t, word) => t.Replace(word, new string('*', word.Length), StringComparison.OrdinalIgnoreCase));
}
