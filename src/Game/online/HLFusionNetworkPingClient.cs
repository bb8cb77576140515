namespace Strovia.Game.online;

/// <summary>Visits others' rooms, one at a time, to measure how well they are reached.</summary>
public sealed class HLFusionNetworkPingClient : RunnerHolder
{
    public static IRunner? runner;

    protected override IRunner? Runner { get => runner; set => runner = value; }
}
