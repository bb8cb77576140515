namespace Strovia.Game.online;

/// <summary>The connection that carries the list of rooms and the room of every online match.</summary>
public sealed class HLFusionNetwork : RunnerHolder
{
    /// <summary>Null outside of online play.</summary>
    public static ref IRunner? runner => ref Global.runner;

    /// <summary>The same for whoever has just made it, or knows that it stands.</summary>
    public static IRunner Line => runner ?? throw new InvalidOperationException("There is no connection to the rooms");

    protected override IRunner? Runner { get => runner; set => runner = value; }

    /// <summary>Two whom the server has brought together meet there.</summary>
    protected override string Region => Global.isPVPMatchMaking ? base.Region : uiLobbyFusion._region;
}
