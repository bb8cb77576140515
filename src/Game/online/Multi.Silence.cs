namespace Strovia.Game.online;

// Heartbeat: every player in a match sends messages regularly. If they stop, the connection is lost or the computer hangs, and the room service keeps
// the player's place for a while. A duel pauses on both sides meanwhile, so that nobody loses because of the connection.
public partial class Multi
{
    /// <summary>Seconds without a message that are still normal: a lost packet can delay those behind it for most of that time.</summary>
    private const double NormalSilenceSeconds = 1.5;
    /// <summary>Seconds until the own connection counts as lost: the service is asked one second after its last answer.</summary>
    internal const double ServiceTimeoutSeconds = 2.5;
    /// <summary>Seconds for which a match can pause in total, so that nobody can hold up an opponent for ever.</summary>
    private const double MaxPauseSeconds = 60;

    /// <summary>Heartbeats. The second one means that its sender hears nothing from somebody whom the match needs, so the others wait too.</summary>
    internal const string Pulse = "pulse", StalledPulse = "stalled";

    /// <summary>
    /// It depends only on what arrives here, not on whether this fight pauses, or two machines would wait for each other. It is the same outside of
    /// duels, since the others may have begun one that this machine doesn't know of yet.
    /// </summary>
    internal static string Heartbeat =>
        HLFusionNetwork.runner is { } roomClient && roomClient.PlayerNumbers.Any(static p => GetSilentSeconds(p) > 0 && IsNeeded(p)) ? StalledPulse : Pulse;

    /// <summary>
    /// A player whose connection is interrupted, and seconds for which the place is still kept; null when there is none. One for whom a duel pauses
    /// comes first, and a silent player before those who only say that they hear nothing from him.
    /// </summary>
    internal static (int Player, int SecondsLeft)? FindUnreachablePlayer() =>
        FindUnreachablePlayer(static p => IsNeeded(p) ? GetSilentSeconds(p) : 0) ?? FindUnreachablePlayer(GetReportedSilenceSeconds)
            ?? FindUnreachablePlayer(GetSilentSeconds);

    private static (int Player, int SecondsLeft)? FindUnreachablePlayer(Func<int, double> getSilentSeconds)
    {
        if (!Global.isMulti || HLFusionNetwork.runner is not { Room: not null } roomClient) return null;
        for (int i = 0; i < roomClient.PlayerNumbers.Count; i++)
        {
            int playerNumber = roomClient.PlayerNumbers[i];
            if (playerNumber != roomClient.LocalPlayerNumber && getSilentSeconds(playerNumber) is > 0 and var silentSeconds)
                return (playerNumber, (int)Math.Ceiling(Math.Max(0, ResumableConnection.TimeoutSeconds - silentSeconds)));
        }
        return null;
    }

    /// <summary>Seconds since the last message of another player; 0 while that is normal, and before the first message.</summary>
    private static double GetSilentSeconds(int playerNumber) =>
        playerNumber != Global.GetPhotonPlrID() && Global.Room.lastMessageAt.TryGetValue(playerNumber, out double heardAt)
            && RealSeconds - heardAt is > NormalSilenceSeconds and var silentSeconds ? silentSeconds : 0;

    /// <summary>
    /// Seconds for which a player whom this duel needs says that nothing arrives; 0 when that can't be true, since the player's place would be lost.
    /// </summary>
    private static double GetReportedSilenceSeconds(int playerNumber) => IsInDuel && Global.Room.stalledAt.TryGetValue(playerNumber, out double stalledAt)
        && RealSeconds - stalledAt is < ResumableConnection.TimeoutSeconds and var stalledSeconds && IsNeeded(playerNumber) ? stalledSeconds : 0;

    /// <summary>The service itself doesn't answer: the problem is this machine's connection, not another player's.</summary>
    internal static bool IsServiceSilent => HLFusionNetwork.runner is { SecondsSinceLastMessage: > ServiceTimeoutSeconds };

    /// <summary>Only a duel pauses while a player is missing.</summary>
    private static bool IsInDuel =>
        Global.isPVP && uiFrameManager.state is uiFrameManager.ST_READY or uiFrameManager.ST_GAME or uiFrameManager.ST_KO && uiFrameManager.IsDuel;

    /// <summary>A duel doesn't pause for a spectator, unless that is the host, whose clock it follows.</summary>
    private static bool IsNeeded(int playerNumber) => uiFrameManager.isPlayerActive(playerNumber) || playerNumber == HLFusionNetwork.runner?.HostNumber;

    /// <summary>Seconds that the fight still pauses; 0 when it goes on without the missing player, null when nobody is missing.</summary>
    internal static int? GetPauseSecondsLeft() =>
        !IsInDuel || FindUnreachablePlayer() is not { SecondsLeft: > 0 and var secondsLeft } unreachable || !IsNeeded(unreachable.Player) ? null
        : (int)Math.Ceiling(Math.Clamp(MaxPauseSeconds - Global.Room.pausedSeconds, 0, secondsLeft));

    /// <summary>Called once in each step. Without the missing player the two machines no longer simulate the same fight.</summary>
    internal static bool TryPauseStep()
    {
        if (GetPauseSecondsLeft() is not { } secondsLeft) return false;
        if (secondsLeft > 0) Global.Room.pausedSeconds += StepSeconds;
        else DisputeMatch("it goes on without the missing player");
        return secondsLeft > 0;
    }
}
