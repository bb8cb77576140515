namespace Strovia.Desktop.Sound;

/// <summary>Limits how many sounds play at once. Those that have finished make room first; if all still play, the oldest one is stopped.</summary>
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
