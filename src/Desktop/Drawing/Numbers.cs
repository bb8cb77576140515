using System.Globalization;

namespace Strovia.Desktop.Drawing;

/// <summary>Reads numbers and words of the data files.</summary>
internal static class Numbers
{
    public static float Number(string text) => float.Parse(text, NumberStyles.Float, CultureInfo.InvariantCulture);
    public static float[] List(string list) => [.. list.Split(',').Select(Number)];
    public static string[] Words(string text) => text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
}
