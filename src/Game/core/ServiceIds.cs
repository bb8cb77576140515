namespace Strovia.Game.core;

/// <summary>Under which ids services outside know this game, as services.txt has them; empty where there is none.</summary>
public static class ServiceIds
{
    private static readonly Dictionary<string, string> ids = ContentFiles.Values("services.txt");

    public static string Of(string name) => ids.GetValueOrDefault(name, "");
}
