namespace Strovia.Engine;

/// <summary>The game's data files, which lie in the folder "content" beside the program.</summary>
public static class ContentFiles
{
    public static string Folder { get; set; } = Path.Combine(AppContext.BaseDirectory, "content");

    public static string Full(string name) => Path.Combine(Folder, name);
    public static string[] Lines(string name) => File.ReadAllLines(Full(name));
    public static string Text(string name) => File.ReadAllText(Full(name));
}
