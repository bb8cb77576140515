namespace Strovia.Game.online;

/// <summary>Connection that lists the rooms of players in matchmaking.</summary>
public sealed class HLFusionNetworkMatchMakingLobby : RunnerHolder
{
    public static IRunner? runner;

    protected override IRunner? Runner { get => runner; set => runner = value; }
}
