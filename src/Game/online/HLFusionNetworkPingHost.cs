namespace Strovia.Game.online;

/// <summary>Connection that holds the room in which others measure their latency to this player.</summary>
public sealed class HLFusionNetworkPingHost : RoomClientHolder
{
    public static IRoomClient? runner;

    protected override IRoomClient? CurrentClient { get => runner; set => runner = value; }
}
