namespace Strovia.Game.core;

/// <summary>The ids of this game at external services, from services.txt; empty where there is none.</summary>
public static class ServiceIds
{
    private static readonly Dictionary<string, string> ids = ContentFiles.ReadValues("services.txt");

    public static string Of(string name) => ids.GetValueOrDefault(name, "");
}
