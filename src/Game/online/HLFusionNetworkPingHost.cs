namespace Strovia.Game.online;

/// <summary>The room in which others measure how well they reach this player.</summary>
public sealed class HLFusionNetworkPingHost : RunnerHolder
{
    public static IRunner? runner;

    protected override IRunner? Runner { get => runner; set => runner = value; }
}
