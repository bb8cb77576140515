using Strovia.Desktop.Drawing;
using Strovia.Desktop.Fighters;

namespace Strovia.Desktop.Effects;

/// <summary>One line of a picture: a stroke of its own, or another definition or shape.</summary>
internal sealed record EffectElement(ShapeElement? ShapeElement, PlacedShape? PlacedShape);

/// <summary>One entry of the files of projectiles, effects and items: a picture, layers over time, or both (effects.md).</summary>
internal sealed class EffectDefinition
{
    private static readonly string[] fileNames = ["projectiles.txt", "effects.txt", "items.txt"];
    private static readonly Dictionary<string, EffectDefinition> definitionsByName = LoadAll();

    private readonly Dictionary<string, string> settings;

    private EffectDefinition(string[] header)
    {
        Name = header[0][1..];
        Kind = header[1];
        DurationFrames = header.Select(word => int.TryParse(word, out int frames) ? frames : 0).Max();
        IsNeverMirrored = header.Contains("nomirror");
        settings = header.Where(word => word.Contains('=')).Select(word => word.Split('=', 2)).ToDictionary(pair => pair[0], pair => pair[1]);
    }

    public string Name { get; }
    /// <summary>shot, fx, item or part.</summary>
    public string Kind { get; }
    /// <summary>Duration of its layers in game frames; 0 when it has none.</summary>
    public int DurationFrames { get; }
    public bool IsNeverMirrored { get; }
    public List<EffectElement> Elements { get; } = [];
    public List<EffectLayer> Layers { get; } = [];

    public string GetText(string key, string fallback = "") => settings.GetValueOrDefault(key, fallback);
    public float[] GetNumbers(string key) => settings.TryGetValue(key, out string? list) ? DataFile.ParseNumbers(list) : [];

    /// <summary>For pictures that come from elsewhere.</summary>
    public static EffectDefinition Empty { get; } = new(["@", "item"]);

    public static EffectDefinition? Find(string name) => definitionsByName.GetValueOrDefault(name);
    public static IEnumerable<EffectDefinition> All => definitionsByName.Values;

    private static Dictionary<string, EffectDefinition> LoadAll()
    {
        Dictionary<string, EffectDefinition> definitions = [];
        EffectDefinition? definition = null;
        foreach (string line in fileNames.SelectMany(DataFile.ReadLines))
        {
            string[] words = DataFile.SplitWords(line.Split('#')[0]);
            if (words.Length == 0) continue;
            if (words[0][0] == '@') definitions[words[0][1..]] = definition = new EffectDefinition(words);
            else if (words[0] == "+") definition!.Elements.AddRange(words[1..].Select(word => new EffectElement(null, PlacedShape.Parse(word))));
            else if (words[0].Length == 1) definition!.Elements.Add(new(ShapeElement.Parse(words), null));
            else definition!.Layers.Add(EffectLayer.Parse(words));
        }
        return definitions;
    }
}
