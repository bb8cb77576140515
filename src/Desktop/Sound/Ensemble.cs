namespace Strovia.Desktop.Sound;

/// <summary>Those who play at the same time. Whoever has finished makes room first; only when all still play, the one who began first stops.</summary>
internal sealed class Ensemble<T>(int most, Func<T, bool> hasFinished, Action<T> stop) where T : class
{
    private readonly List<T> playing = [];

    public void Admit(T newcomer)
    {
        playing.RemoveAll(voice => voice == newcomer || hasFinished(voice));
        if (playing.Count == most)
        {
            stop(playing[0]);
            playing.RemoveAt(0);
        }
        playing.Add(newcomer);
    }

    public void Forget(T voice) => playing.Remove(voice);
    public void StopAll() => playing.ForEach(stop);
}
