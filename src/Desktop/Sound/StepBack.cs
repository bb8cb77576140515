namespace Strovia.Desktop.Sound;

/// <summary>Ducking: lowers the music for more important sounds, quickly but without a click, and raises it so slowly that nobody notices.</summary>
internal sealed class StepBack
{
    private const float Leaves = .06f, Returns = .7f, Longest = 1.2f;

    private float asked = 1, seconds;

    /// <summary>Share of the music's own volume.</summary>
    public float Share { get; private set; } = 1;

    /// <param name="share">Share of the music's volume during the sound.</param>
    /// <param name="length">Length of the sound in seconds. The music returns before its end.</param>
    public void For(float share, float length)
    {
        asked = seconds > 0 ? MathF.Min(asked, share) : share;
        seconds = MathF.Max(seconds, MathF.Min(Longest, length * .6f));
    }

    public void Pass(float time)
    {
        seconds -= time;
        float wanted = seconds > 0 ? asked : 1;
        Share += (wanted - Share) * (1 - MathF.Exp(-time / (wanted < Share ? Leaves : Returns)));
        if (wanted == 1 && Share > .995f) Share = 1;
    }
}
