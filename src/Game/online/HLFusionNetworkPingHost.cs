namespace Strovia.Game.online;

/// <summary>Connection that holds the room in which others measure their latency to this player.</summary>
public sealed class HLFusionNetworkPingHost : RunnerHolder
{
    public static IRunner? runner;

    protected override IRunner? Runner { get => runner; set => runner = value; }
}
