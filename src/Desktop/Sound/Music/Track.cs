using System.Runtime.InteropServices;

namespace Strovia.Desktop.Sound.Music;

/// <summary>Samples of a whole tune while it is mixed. They are no array: the collector would keep more than a hundred megabytes of them for minutes.</summary>
internal sealed unsafe class Track(int length) : IDisposable
{
    private readonly float* samples = (float*)NativeMemory.AllocZeroed((nuint)length, sizeof(float));

    public Span<float> Samples => new(samples, length);

    public void Dispose() => NativeMemory.Free(samples);
}
