using System.Globalization;
using Strovia.Engine;

namespace Strovia.Desktop.Drawing;

/// <summary>Reads the tables and lists of the look's data files.</summary>
internal static class DataFile
{
    public static string[] ReadLines(string name) => ContentFiles.ReadLines("look/" + name);

    /// <summary>The rows of a table whose first line names the columns.</summary>
    public static IEnumerable<Dictionary<string, string>> ReadRows(string name)
    {
        string[] lines = ReadLines(name), columns = lines[0].Split('\t');
        return lines.Skip(1).Select(line => columns.Zip(line.Split('\t')).ToDictionary(cell => cell.First, cell => cell.Second));
    }

    public static float ParseNumber(string text) => float.Parse(text, NumberStyles.Float, CultureInfo.InvariantCulture);
    public static float[] ParseNumbers(string list) => [.. list.Split(',').Select(ParseNumber)];
    public static string[] SplitWords(string text) => text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
}
