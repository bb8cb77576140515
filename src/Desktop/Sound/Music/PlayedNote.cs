namespace Strovia.Desktop.Sound.Music;

/// <summary>
/// One note or drum hit on the time line, in steps (sixteenths) from the start of the tune. From is the pitch at which a glide begins; Delay is in
/// seconds.
/// </summary>
internal readonly record struct PlayedNote(Voice Voice, string Sound, float Step, float Length, int Pitch, float Loudness, int From, Chord Chord,
    bool IsWritten = false, float Delay = 0);
