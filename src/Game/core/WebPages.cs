namespace Strovia.Game.core;

/// <summary>Web addresses from links.txt; empty for an unknown page.</summary>
public static class WebPages
{
    private static readonly Dictionary<string, string> pages = ContentFiles.ReadValues("links.txt");

    public static string Of(string page) => pages.GetValueOrDefault(page, "");

    public static string Store => Of("store");
    public static string Privacy => pages.GetValueOrDefault("privacy." + Services.Locale.Language, Of("privacy"));
}
