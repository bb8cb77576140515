using System.Globalization;

namespace Strovia.Engine;

/// <summary>A colour with its opacity, each part from 0 to 1.</summary>
public readonly record struct Rgba(float r, float g, float b, float a = 1)
{
    public static Rgba White => new(1, 1, 1);
    public static Rgba Black => new(0, 0, 0);
    public static Rgba Transparent => new(1, 1, 1, 0);

    /// <summary>Reads "#RRGGBB" or "#RRGGBBAA".</summary>
    public static Rgba Hex(string text)
    {
        ReadOnlySpan<char> digits = text.AsSpan().TrimStart('#');
        uint bits = uint.Parse(digits, NumberStyles.HexNumber, CultureInfo.InvariantCulture);
        if (digits.Length == 6) bits = bits << 8 | 0xFF;
        return new((bits >> 24) / 255f, (bits >> 16 & 255) / 255f, (bits >> 8 & 255) / 255f, (bits & 255) / 255f);
    }

    public Rgba WithAlpha(float alpha) => this with { a = alpha };
    public static Rgba Lerp(Rgba p, Rgba q, float t) =>
        new(p.r + (q.r - p.r) * t, p.g + (q.g - p.g) * t, p.b + (q.b - p.b) * t, p.a + (q.a - p.a) * t);
}
