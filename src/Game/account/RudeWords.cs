namespace Strovia.Game.account;

/// <summary>Names are read by others, children too.</summary>
public static class RudeWords
{
    private static readonly string[] words = [.. ContentFiles.Lines("texts/rude.txt").Where(w => w.Length > 0)];

    /// <summary>Puts stars over every listed word, wherever it stands.</summary>
    public static string Veil(string text) =>
        words.Aggregate(text, static (t, word) => t.Replace(word, new string('*', word.Length), StringComparison.OrdinalIgnoreCase));
}
