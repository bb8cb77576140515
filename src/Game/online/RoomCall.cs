namespace Strovia.Game.online;

/// <summary>What players can tell each other. The numbers go over the line.</summary>
internal enum RoomCall : byte
{
    SyncData = 1, MatchID, Msg, JumpStart, CmdChunk, Cmd, StartPVP, Input, PlrScore, Crit, Action, ActionMid, HostRift, Rift, JoinPVP, JoinCoop,
    GameStatusChunk, Health,

    /// <summary>A checkpoint of the host; not a call, and only to others.</summary>
    GameState = 100,
}
