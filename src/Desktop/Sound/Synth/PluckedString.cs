namespace Strovia.Desktop.Sound.Synth;

/// <summary>A plucked string (Karplus-Strong): a burst of noise goes round a loop as long as one wave and gets softer.</summary>
internal sealed class PluckedString
{
    private readonly float[] delayLine;
    private readonly float damping, allPassGain;
    private int position;
    private float lastSample, lastAllPassInput, lastAllPassOutput;

    public PluckedString(float frequency, float damping, uint seed)
    {
        this.damping = damping;
        float exactLength = Oscillator.SampleRate / frequency - damping; // the averaging below delays by as many samples as damping says
        int length = Math.Max(2, (int)(exactLength - .2f));
        float fraction = exactLength - length;
        allPassGain = (1 - fraction) / (1 + fraction);
        delayLine = new float[length];
        uint noiseState = seed * 2654435761u + 99u;
        float smoothedNoise = 0, sum = 0;
        for (int i = 0; i < length; i++)
        {
            smoothedNoise += (Oscillator.NextNoise(ref noiseState) - smoothedNoise) * .6f;
            delayLine[i] = smoothedNoise;
            sum += smoothedNoise;
        }
        for (int i = 0; i < length; i++) delayLine[i] -= sum / length;
    }

    public float NextSample()
    {
        float sample = delayLine[position];
        float dampedSample = (sample * (1 - damping) + lastSample * damping) * .9975f;
        lastSample = sample;
        // An all-pass filter delays it by the missing fraction of a sample.
        float tunedSample = allPassGain * (dampedSample - lastAllPassOutput) + lastAllPassInput;
        lastAllPassInput = dampedSample;
        lastAllPassOutput = tunedSample;
        delayLine[position] = tunedSample;
        if (++position == delayLine.Length) position = 0;
        return sample * 1.6f;
    }
}
