namespace Strovia.Desktop.Drawing;

/// <summary>A small random generator, so that a picture with the same seed is the same picture everywhere.</summary>
internal sealed class PatternDice
{
    private uint state;

    public PatternDice(int seed)
    {
        state = (uint)seed * 2654435761u + 12345u;
        Next();
        Next();
    }

    /// <summary>0 up to 1.</summary>
    public float Next()
    {
        state ^= state << 13;
        state ^= state >> 17;
        state ^= state << 5;
        return (state & 0xFFFFFF) / 16777216f;
    }

    public float Between(float low, float high) => low + (high - low) * Next();
    public int Below(int count) => (int)(Next() * count);
    public T Pick<T>(IReadOnlyList<T> list) => list[Below(list.Count)];
}
