using Strovia.Desktop.Drawing;

namespace Strovia.Desktop.Effects;

/// <summary>A value that changes in stretches of equal length, each with easing (ease-out) unless it is even.</summary>
internal readonly record struct Course(float[] Values, bool IsEven)
{
    public static Course Of(string text, bool isEven) => new([.. text.Split('>').Select(DataFile.Number)], isEven);

    public float At(float u)
    {
        if (Values.Length == 1) return Values[0];
        float along = u * (Values.Length - 1);
        int i = Math.Min((int)along, Values.Length - 2);
        float v = along - i;
        return Forms.Blend(Values[i], Values[i + 1], IsEven ? v : 1 - (1 - v) * (1 - v));
    }
}

/// <summary>Something that an effect shows for some of its frames (effects.md, chapter 1).</summary>
internal sealed class EffectLayer
{
    public required string Kind { get; init; }
    /// <summary>A colour, the token of a block, a word or a fighter.</summary>
    public required string What { get; init; }
    public required float From { get; init; }
    public required float To { get; init; }

    public Course X, Y, Turn, Distance, Radius, Width, Length, Size, Flat;
    public int Count = 1;
    public float Inner = .5f, Fall, Middle = 90, Half = 180;
    public bool HasDirection, HasInk, Fades, IsLight, IsBehind, PointsOut;
    public float[] Arc = [];
    public string Colour = "w", Clip = "";

    /// <summary>Larger stars and discs are drawn behind the fighters, or they would hide the victim.</summary>
    private const float LargestBefore = .6f;

    public static EffectLayer Parse(string[] words)
    {
        float[] span = [.. words[2].Split('-').Select(DataFile.Number)];
        bool isEven = words.Contains("lin");
        string Word(string key, string otherwise) =>
            words.Skip(3).FirstOrDefault(w => w.StartsWith(key + "=", StringComparison.Ordinal))?[(key.Length + 1)..] ?? otherwise;
        Course Course(string key, string otherwise) => Effects.Course.Of(Word(key, otherwise), isEven);
        string[] places = Word("at", "0,0").Split('>');
        float[] directions = DataFile.Numbers(Word("dir", "90,180"));
        Course radius = Course("r", ".5");
        return new EffectLayer
        {
            Kind = words[0], What = words[1], From = span[0], To = span[1],
            X = new([.. places.Select(p => DataFile.Numbers(p)[0])], isEven),
            Y = new([.. places.Select(p => DataFile.Numbers(p)[1])], isEven),
            Turn = Course("turn", "0"), Distance = Course("d", "0"), Radius = radius,
            Width = Course("w", ".1"), Length = Course("l", ".3"), Size = Course("size", "1"),
            Count = (int)DataFile.Number(Word("n", words[0] == "star" ? "11" : "1")),
            Inner = DataFile.Number(Word("in", ".5")), Flat = Course("flat", "1"), Fall = DataFile.Number(Word("fall", "0")),
            Middle = directions[0], Half = directions[1], HasDirection = Word("dir", "") != "",
            HasInk = words.Contains("ink"), Fades = words.Contains("fade"), IsLight = words.Contains("add"),
            IsBehind = words.Contains("back") || (words[0] is "star" or "disc" && radius.Values.Max() > LargestBefore), PointsOut = words.Contains("out"),
            Arc = DataFile.Numbers(Word("arc", "0,0")), Colour = Word("c", "w"), Clip = Word("clip", ""),
        };
    }
}
