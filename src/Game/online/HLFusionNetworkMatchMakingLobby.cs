namespace Strovia.Game.online;

/// <summary>Watches the rooms of those who look for an opponent.</summary>
public sealed class HLFusionNetworkMatchMakingLobby : RunnerHolder
{
    public static IRunner? runner;

    protected override IRunner? Runner { get => runner; set => runner = value; }
}
