using System.Globalization;

namespace Strovia.Engine;

/// <summary>A colour with its opacity, each part from 0 to 1.</summary>
public readonly record struct Rgba(float r, float g, float b, float a = 1)
{
    public static Rgba White => new(1, 1, 1);
    public static Rgba Black => new(0, 0, 0);
    public static Rgba Clear => new(1, 1, 1, 0);

    /// <summary>Reads "#RRGGBB" or "#RRGGBBAA".</summary>
    public static Rgba Hex(string text)
    {
        ReadOnlySpan<char> t = text.AsSpan().TrimStart('#');
        uint v = uint.Parse(t, NumberStyles.HexNumber, CultureInfo.InvariantCulture);
        if (t.Length == 6) v = v << 8 | 0xFF;
        return new((v >> 24) / 255f, (v >> 16 & 255) / 255f, (v >> 8 & 255) / 255f, (v & 255) / 255f);
    }

    public Rgba WithAlpha(float alpha) => this with { a = alpha };
    public static Rgba Lerp(Rgba p, Rgba q, float t) =>
        new(p.r + (q.r - p.r) * t, p.g + (q.g - p.g) * t, p.b + (q.b - p.b) * t, p.a + (q.a - p.a) * t);
}
