namespace Strovia.Game.online;

/// <summary>Connection that enters other players' rooms, one at a time, to measure the latency.</summary>
public sealed class HLFusionNetworkPingClient : RunnerHolder
{
    public static IRunner? runner;

    protected override IRunner? Runner { get => runner; set => runner = value; }
}
