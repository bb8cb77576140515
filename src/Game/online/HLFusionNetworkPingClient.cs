namespace Strovia.Game.online;

/// <summary>Connection that enters other players' rooms, one at a time, to measure the latency.</summary>
public sealed class HLFusionNetworkPingClient : RoomClientHolder
{
    public static IRoomClient? runner;

    protected override IRoomClient? CurrentClient { get => runner; set => runner = value; }
}
