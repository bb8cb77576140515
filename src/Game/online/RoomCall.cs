namespace Strovia.Game.online;

/// <summary>Messages between the players of a room. The numbers are part of the protocol.</summary>
internal enum RoomCall : byte
{
    PlayerCard = 1, MatchID, Heartbeat, RoundStart, CmdChunk, Cmd, StartPVP, Input, PlrScore, Crit, Action, ActionUpdate, HostClock, ClockRequest, JoinPVP,
        JoinCoop,
    GameStatusChunk, HealthChange,

    /// <summary>A checkpoint of the host. Unlike the calls it goes only to the others.</summary>
    GameState = 100,
}
