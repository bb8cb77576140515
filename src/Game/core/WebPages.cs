namespace Strovia.Game.core;

/// <summary>Addresses of pages in the web, as links.txt has them; empty for a page that there isn't.</summary>
public static class WebPages
{
    private static readonly Dictionary<string, string> pages = ContentFiles.Lines("links.txt").Where(line => !line.StartsWith(';'))
        .Select(line => line.Split(' ', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
        .Where(words => words.Length == 2).ToDictionary(words => words[0], words => words[1], StringComparer.Ordinal);

    public static string Of(string page) => pages.GetValueOrDefault(page, "");

    public static string Store => Of("store");
    public static string Privacy => pages.GetValueOrDefault("privacy." + Services.Locale.Language, Of("privacy"));
}
