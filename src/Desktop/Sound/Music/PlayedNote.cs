namespace Strovia.Desktop.Sound.Music;

/// <summary>
/// One note or drum hit on the time line, in steps (sixteenths) from the start of the tune.
/// </summary>
internal readonly record struct PlayedNote(Voice Voice, string SoundName, float Step, float Length, int Pitch, float Loudness, int GlideStartPitch, Chord Chord,
    bool IsMelodyNote = false, float DelaySeconds = 0);
