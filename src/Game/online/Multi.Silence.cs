namespace Strovia.Game.online;

// Everybody in a match gives signs of life. When somebody's don't come, his line is broken or his computer hangs, and the room service keeps his
// place for a while. A fight between two people stands still meanwhile on both sides, so that nobody is beaten by a cable.
public partial class Multi
{
    /// <summary>A lost message may hold up those behind it for most of that time.</summary>
    private const double UsualSilence = 1.5;
    /// <summary>The service is asked a second after its last answer, which may take that long again.</summary>
    internal const double LongestAnswer = 2.5;
    /// <summary>Seconds for which a match stands still altogether: nobody can hold up another for ever.</summary>
    private const double LongestRest = 60;

    /// <summary>Whoever is silent, and for how many seconds his place is kept; null when everybody talks.</summary>
    internal static (int Player, int SecondsLeft)? Missing()
    {
        if (!Global.isMulti || HLFusionNetwork.runner is not { Room: not null } room) return null;
        for (int i = 0; i < room.ActivePlayers.Count; i++)
        {
            int player = room.ActivePlayers[i];
            if (player != room.LocalPlayer && SilenceOf(player) is > 0 and var seconds)
                return (player, (int)Math.Ceiling(Math.Max(0, LastingLine.MostSeconds - seconds)));
        }
        return null;
    }

    /// <summary>Seconds for which a player has been silent; 0 while he talks, and before his first word.</summary>
    internal static double SilenceOf(int player) =>
        Global.Room.heardAt.TryGetValue(player, out double at) && RealSeconds - at > UsualSilence ? RealSeconds - at : 0;

    /// <summary>Nothing comes through from anybody: the others may be talking.</summary>
    internal static bool HearsNobody => HLFusionNetwork.runner is { Silence: > LongestAnswer };

    /// <summary>The two of a duel wait for each other.</summary>
    private static bool IsInDuel =>
        Global.isPVP && uiFrameManager.state is uiFrameManager.ST_READY or uiFrameManager.ST_GAME or uiFrameManager.ST_KO && uiFrameManager.IsDuel;

    /// <summary>Seconds for which the fight still stands; 0 when it goes on, and null when nobody has to wait, or the other is there.</summary>
    internal static int? Rest() => !IsInDuel || Missing() is not { SecondsLeft: > 0 and var left } ? null
        : (int)Math.Ceiling(Math.Clamp(LongestRest - Global.Room.restSeconds, 0, left));

    /// <summary>Asked once in each step. Whoever goes on without the other fights another fight than he does.</summary>
    internal static bool StandsStill()
    {
        if (Rest() is not { } seconds) return false;
        if (seconds > 0) Global.Room.restSeconds += StepSeconds;
        else Dispute("nobody waits any longer");
        return seconds > 0;
    }
}
