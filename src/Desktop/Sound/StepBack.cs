namespace Strovia.Desktop.Sound;

/// <summary>How the music makes room for what matters more: quickly, yet without a step, and it comes back so slowly that nobody notices.</summary>
internal sealed class StepBack
{
    private const float Leaves = .06f, Returns = .7f, Longest = 1.2f;

    private float asked = 1, seconds;

    /// <summary>Of its own volume.</summary>
    public float Share { get; private set; } = 1;

    /// <param name="share">What is left of the music meanwhile.</param>
    /// <param name="length">Seconds that the sound takes. Its end rings out over the music that returns.</param>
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
