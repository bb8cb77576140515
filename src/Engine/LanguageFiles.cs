namespace Strovia.Engine;

/// <summary>One file a language, texts/en.tsv: a term, a tab and its text on each line below the heading.</summary>
public sealed class LanguageFiles : ILocale
{
    private const string Fallback = "en";
    private readonly Dictionary<string, Dictionary<string, string>> read = new(StringComparer.Ordinal);
    private string[]? languages;
    private string language = Fallback;

    public IReadOnlyList<string> Languages => languages ??= FindLanguages();

    public string Language
    {
        get => language;
        set { if (Languages.Contains(value)) language = value; }
    }

    public bool Has(string term) => Terms(language).ContainsKey(term) || Terms(Fallback).ContainsKey(term);

    public string Text(string term) =>
        Terms(language).TryGetValue(term, out string? text) || Terms(Fallback).TryGetValue(term, out text) ? text : "";

    private Dictionary<string, string> Terms(string code)
    {
        if (read.TryGetValue(code, out var terms)) return terms;
        read[code] = terms = new(StringComparer.Ordinal);
        string file = $"texts/{code}.tsv";
        if (!File.Exists(ContentFiles.Full(file))) return terms;
        foreach (string line in ContentFiles.Lines(file).Skip(1))
            if (line.IndexOf('\t') is > 0 and int tab) terms[line[..tab]] = line[(tab + 1)..];
        return terms;
    }

    /// <summary>Files of two letters, or two and a region, as in "zh-CN"; the other tables in the folder have longer names.</summary>
    private static string[] FindLanguages()
    {
        if (!Directory.Exists(ContentFiles.Full("texts"))) return [Fallback];
        string[] codes = [.. Directory.GetFiles(ContentFiles.Full("texts"), "*.tsv").Select(f => Path.GetFileNameWithoutExtension(f)!)
            .Where(n => n.Length == 2 || (n.Length == 5 && n[2] == '-')).Order(StringComparer.Ordinal)];
        return codes.Length == 0 ? [Fallback] : codes;
    }
}
