using System.Globalization;
using System.Text.RegularExpressions;

namespace Strovia.Game.tools;

/// <summary>A command line that can't be understood. The message says what is wrong with it, and what is possible.</summary>
public sealed class Misunderstanding(string message) : Exception(message);

/// <summary>The arguments of a command: words, then options. All are checked before anything begins.</summary>
public sealed partial class Orders
{
    private readonly Dictionary<string, string> given = new(StringComparer.Ordinal);

    public string[] Words { get; }

    /// <param name="options">"--rollback", or with what must follow: "--frames N", "--after SECONDS", "--size WIDTHxHEIGHT", "--record FILE".</param>
    public Orders(string command, IEnumerable<string> typed, params IEnumerable<string> options)
    {
        string[] all = [.. typed];
        Words = [.. all.TakeWhile(static word => !word.StartsWith("--", StringComparison.Ordinal))];
        for (int i = Words.Length; i < all.Length; i++)
        {
            string[] known = options.FirstOrDefault(o => o.Split(' ')[0] == all[i])?.Split(' ')
                ?? throw new Misunderstanding($"\"{all[i]}\" is no option of {command}. There are: {string.Join(", ", options)}.");
            if (known.Length == 1) given[known[0]] = "";
            else if (i + 1 < all.Length && Fits(all[i + 1], known[1])) given[known[0]] = all[++i];
            else throw new Misunderstanding(i + 1 < all.Length && !all[i + 1].StartsWith("--", StringComparison.Ordinal)
                ? $"{string.Join(' ', known)}: \"{all[i + 1]}\" isn't that." : $"The value of {known[0]} is missing: {string.Join(' ', known)}.");
        }
    }

    private static bool Fits(string text, string kind) => kind switch
    {
        "N" => int.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out _),
        "SECONDS" => double.TryParse(text, NumberStyles.AllowDecimalPoint, CultureInfo.InvariantCulture, out _),
        "WIDTHxHEIGHT" => Size().IsMatch(text),
        _ => !text.StartsWith("--", StringComparison.Ordinal),
    };

    [GeneratedRegex(@"^[1-9]\d{1,3}x[1-9]\d{1,3}$")]
    private static partial Regex Size();

    public bool Has(string option) => given.ContainsKey(option);
    public string? Text(string option) => given.GetValueOrDefault(option);
    public int Number(string option, int otherwise = 0) => Text(option) is { } text ? int.Parse(text, CultureInfo.InvariantCulture) : otherwise;
    public double Seconds(string option, double otherwise) => Text(option) is { } text ? double.Parse(text, CultureInfo.InvariantCulture) : otherwise;
}
