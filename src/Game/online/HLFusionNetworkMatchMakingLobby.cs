namespace Strovia.Game.online;

/// <summary>Connection that lists the rooms of players in matchmaking.</summary>
public sealed class HLFusionNetworkMatchMakingLobby : RoomClientHolder
{
    public static IRoomClient? runner;

    protected override IRoomClient? CurrentClient { get => runner; set => runner = value; }
}
