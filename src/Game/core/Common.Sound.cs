namespace Strovia.Game.core;

/// <summary>
/// Sounds and music by name. In a fight an effect sounds once in a game frame, however many objects ask for it and however often
/// the frame is simulated. While it stands still only menus ask for sounds, as often as they like.
/// </summary>
public partial class Common
{
    private const float MusicShare = 0.7f;
    private const int ExplosionGap = 2;

    public static HashSet<(string Effect, int GameFrame)> soundMap => Global.Match.soundMap;
    /// <summary>Step from which plain effects and explosions may sound again.</summary>
    public static int blockSoundFrame, blockExplodeSound;
    /// <summary>The track that was asked for last, in lower case.</summary>
    public static string oldMusicURL = "";
    public static float targetMusicVolume;

    private static readonly Dictionary<string, string> effects = new(StringComparer.Ordinal);

    public static void PlaySound(string name) => PlaySound(name, -1);

    /// <summary>Plays an effect and holds others back for some steps.</summary>
    public static void PlaySound(string name, int blockFrames)
    {
        if (string.IsNullOrEmpty(name) || !Global.hasSound || frameCount < blockSoundFrame) return;
        blockSoundFrame = frameCount + blockFrames;
        PlayForcedSound(name);
    }

    public static void PlayExplodeSound(string name, float side = 0)
    {
        if (string.IsNullOrEmpty(name) || !Global.hasSound || frameCount < blockExplodeSound) return;
        blockExplodeSound = frameCount + ExplosionGap;
        PlayForcedSound(name, side);
    }

    /// <summary>Plays an effect without regard to those before it. A name without a clip is silence.</summary>
    /// <param name="side">From -1, the left ear, to 1. Those of a fight have a place: see GameCamera.SideOf.</param>
    public static void PlayForcedSound(string name, float side = 0)
    {
        if (!Global.hasSound || Global.Match.updateOnly || Global.Match.IsUnnoticed || name == null) return;
        bool isFighting = Exists(Global.rootRoom) && Global.gameFrame >= 1 && Global.Match.isPlaying && TimeScale > 0;
        if (isFighting && !soundMap.Add((EffectOf(name), Global.gameFrame))) return;
        Services.Audio.OneShot(name, Global.sfxVolume, side);
    }

    /// <summary>Music that is switched off is remembered: it begins when it is switched on again.</summary>
    public static void PlayMusic(string name)
    {
        name = name.ToLowerInvariant();
        if (name == oldMusicURL && Services.Audio.MusicPlaying) return;
        oldMusicURL = name;
        if (!Global.hasMusic) return;
        SetMusicVolume();
        Services.Audio.Music(name, targetMusicVolume);
    }

    /// <summary>The tune of last time goes on where it was stopped; another one begins.</summary>
    public static void GoOnWithMusic(string name)
    {
        if (name.ToLowerInvariant() == oldMusicURL) ResumeMusic();
        else PlayMusic(name);
    }

    /// <summary>A tune takes a moment to be made. It begins now, and isn't heard yet.</summary>
    public static void PrepareMusic(string name)
    {
        if (Global.hasMusic) Services.Audio.ExpectMusic(name);
    }

    public static string MusicOf(int arena) => "bgm" + StageInfo.GetBgmID(arena);

    /// <summary>As loud as the player likes it, and behind the sounds of a fight.</summary>
    public static void SetMusicVolume() => Services.Audio.MusicVolume = targetMusicVolume = Global.musicVolume * MusicShare;

    public static void StopMusic() => Services.Audio.StopMusic();

    public static void ResumeMusic()
    {
        if (Global.hasMusic) Services.Audio.ResumeMusic();
    }

    public static void StopAllSounds() => Services.Audio.StopAll();

    /// <summary>Variants 1 to 3 are one effect: "hit2" is "hit". A name that ends in 21 loses both digits, 0 always stays.</summary>
    private static string EffectOf(string name)
    {
        if (effects.TryGetValue(name, out string? effect)) return effect;
        effect = name;
        foreach (char digit in "123")
            if (effect.EndsWith(digit)) effect = effect[..^1];
        return effects[name] = effect;
    }
}
