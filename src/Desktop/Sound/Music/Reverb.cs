namespace Strovia.Desktop.Sound.Music;

/// <summary>Echo and reverb. A loop begins with the tail of its end, so it has no seam. The input becomes the left channel.</summary>
internal static class Reverb
{
    private const int WarmUpSamples = 3 * 44100;

    /// <summary>A ping-pong delay: repeats that get duller and change sides.</summary>
    public static void ApplyEcho(Span<float> left, Span<float> right, int delaySamples, bool isLoop)
    {
        int sampleCount = left.Length, position = 0;
        float[] leftDelayLine = new float[delaySamples], rightDelayLine = new float[delaySamples];
        float leftLowPass = 0, rightLowPass = 0;
        for (int i = isLoop ? -Math.Min(WarmUpSamples, sampleCount) : 0; i < sampleCount; i++)
        {
            float input = left[i < 0 ? i + sampleCount : i], leftOutput = leftDelayLine[position], rightOutput = rightDelayLine[position];
            leftLowPass += (leftOutput - leftLowPass) * .5f;
            rightLowPass += (rightOutput - rightLowPass) * .5f;
            leftDelayLine[position] = input + rightLowPass * .45f;
            rightDelayLine[position] = leftLowPass * .8f;
            if (++position == delaySamples) position = 0;
            if (i >= 0) (left[i], right[i]) = (leftOutput, rightOutput);
        }
    }

    /// <summary>Reverb of a small hall: a feedback delay network of four lines.</summary>
    public static void ApplyReverb(Span<float> left, Span<float> right, bool isLoop)
    {
        int sampleCount = left.Length;
        float[] lineA = new float[1559], lineB = new float[1907], lineC = new float[2399], lineD = new float[2803];
        int posA = 0, posB = 0, posC = 0, posD = 0;
        float lowA = 0, lowB = 0, lowC = 0, lowD = 0;
        for (int i = isLoop ? -Math.Min(WarmUpSamples, sampleCount) : 0; i < sampleCount; i++)
        {
            float input = left[i < 0 ? i + sampleCount : i];
            lowA += (lineA[posA] - lowA) * .45f; lowB += (lineB[posB] - lowB) * .45f; lowC += (lineC[posC] - lowC) * .45f; lowD += (lineD[posD] - lowD) * .45f;
            float sumAB = lowA + lowB, sumCD = lowC + lowD, differenceAB = lowA - lowB, differenceCD = lowC - lowD;
            lineA[posA] = input + .42f * (sumAB + sumCD);
            lineB[posB] = input + .42f * (differenceAB + differenceCD);
            lineC[posC] = -input + .42f * (sumAB - sumCD);
            lineD[posD] = input + .42f * (differenceAB - differenceCD);
            if (++posA == lineA.Length) posA = 0;
            if (++posB == lineB.Length) posB = 0;
            if (++posC == lineC.Length) posC = 0;
            if (++posD == lineD.Length) posD = 0;
            if (i >= 0) (left[i], right[i]) = (lowA + lowC, lowB + lowD);
        }
    }
}
