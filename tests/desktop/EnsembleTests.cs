using Strovia.Desktop.Sound;

namespace Strovia.Tests.desktop;

public class EnsembleTests
{
    private sealed class Voice(int end)
    {
        public bool IsStopped;
        public bool HasFinishedBy(int now) => now >= end;
    }

    /// <summary>A long sound continues while many short ones play. It is only stopped when all voices are in use by others that still play.</summary>
    [Fact]
    public void ALongSoundSurvivesShortOnes()
    {
        const int places = 16, together = 10;
        int now = 0;
        var ensemble = new Ensemble<Voice>(places, voice => voice.HasFinishedBy(now), voice => voice.IsStopped = true);
        Voice roar = new(1000);
        ensemble.Admit(roar);
        List<Voice> blows = [];
        for (; now < 40; now++)
        {
            blows.Add(new(now + together));
            ensemble.Admit(blows[^1]);
        }
        Assert.DoesNotContain(blows.Append(roar), voice => voice.IsStopped);

        for (int i = 0; i < places; i++) ensemble.Admit(new(1000));
        Assert.True(roar.IsStopped);
    }
}
