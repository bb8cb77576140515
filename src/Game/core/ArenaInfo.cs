using System.Globalization;

namespace Strovia.Game.core;

/// <summary>
/// How the camera frames a fight: margins around the fighters, lowest edge, least height, and the part of the remaining way that it covers in a frame
/// (easing).
/// </summary>
public readonly record struct ArenaView(float Side, float Above, float Below, float Lowest, float LeastHeight, float Ease);

/// <summary>Values of the arenas from look/arenas.txt, except for their ground and scenery.</summary>
public static class ArenaInfo
{
    public static readonly ArenaView UsualView = new(2, 1, .4f, -1, 5.25f, .08f);

    private static readonly HashSet<int> all = [];
    private static readonly Dictionary<int, int> namesakes = [], tunes = [];
    private static readonly Dictionary<int, ArenaView> views = [];

    static ArenaInfo()
    {
        int arena = 0;
        foreach (string line in ContentFiles.Lines("look/arenas.txt"))
        {
            string[] words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            switch (words)
            {
                case ["arena", var number, ..]: all.Add(arena = Whole(number)); break;
                case ["flat", var number, "of", var other, ..]: namesakes[arena = Whole(number)] = Whole(other); break;
                case ["tune", var number]: tunes[arena] = Whole(number); break;
                case ["view", .. var v]:
                    views[arena] = new(Number(v[0]), Number(v[1]), Number(v[2]), Number(v[3]), Number(v[4]), Number(v[5]));
                    break;
            }
        }
    }

    public static bool Has(int arena) => all.Contains(arena);

    /// <summary>The arena whose name and picture a flat variant shares; for all others the arena itself.</summary>
    public static int NamesakeOf(int arena) => namesakes.GetValueOrDefault(arena, arena);

    /// <summary>The arena whose music is played there.</summary>
    public static int TuneOf(int arena) =>
        tunes.TryGetValue(arena, out int tune) ? tune : namesakes.TryGetValue(arena, out int other) ? TuneOf(other) : arena;

    public static ArenaView ViewOf(int arena) => views.GetValueOrDefault(arena, UsualView);

    private static float Number(string word) => float.Parse(word, CultureInfo.InvariantCulture);
    private static int Whole(string word) => int.Parse(word, CultureInfo.InvariantCulture);
}
