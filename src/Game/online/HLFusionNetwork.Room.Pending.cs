namespace Strovia.Game.online;

/// <summary>The running connection to a room.</summary>
public interface IRoomConnection
{
    /// <summary>Numbers of the players in the room, in ascending order.</summary>
    IReadOnlyList<int> ActivePlayers { get; }
    /// <summary>Seconds to a player and back.</summary>
    double RoundTrip(int player);
    /// <summary>"Relayed", "Direct", or "None" for the one who hosts.</summary>
    string ConnectionType { get; }
    string NatType { get; }
}

public partial class HLFusionNetwork
{
    /// <summary>Null outside of online play.</summary>
    public static IRoomConnection runner;
}
