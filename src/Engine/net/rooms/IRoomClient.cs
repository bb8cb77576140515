using System.Text.Json.Nodes;

namespace Strovia.Engine;

/// <summary>
/// A connection of this machine to the room service: it watches the rooms of a lobby, or takes part in one room. Everything it reports
/// comes on the main thread.
/// </summary>
public interface IRoomClient
{
    /// <summary>The connection is open.</summary>
    bool IsConnected { get; }
    /// <summary>Null outside of rooms.</summary>
    RoomInfo? Room { get; }

    /// <summary>Numbers of the players in the room, from 1, in ascending order.</summary>
    IReadOnlyList<int> PlayerNumbers { get; }
    /// <summary>This player's number; 0 outside of rooms.</summary>
    int LocalPlayerNumber { get; }
    /// <summary>The player whose machine decides for the room: the one who opened it, then whoever has been there for longest.</summary>
    int HostNumber { get; }
    bool IsHost => LocalPlayerNumber != 0 && LocalPlayerNumber == HostNumber;

    /// <summary>Round-trip time between a player and the host in seconds; 0 for the host, for unknown players, and before it was measured.</summary>
    double GetRoundTripSeconds(int player);
    /// <summary>Round-trip time to the service in seconds; 0 before it was measured.</summary>
    double ServiceRoundTripSeconds { get; }
    /// <summary>Seconds since the last message from the service, which answers every second.</summary>
    double SecondsSinceLastMessage { get; }
    /// <summary>"Relayed", or "None" for the one who hosts.</summary>
    string ConnectionType { get; }
    string NatType { get; }

    /// <summary>From now on <see cref="RoomsChanged"/> tells about the rooms that were opened for this lobby.</summary>
    RoomAnswer JoinLobby(string lobby);
    RoomAnswer Enter(RoomRequest request);
    /// <summary>Adds or replaces public properties of the room. Only the host may.</summary>
    bool SetProperties(JsonObject changes);

    /// <summary>Sends to all others, or to one. Messages arrive in order.</summary>
    void Send(ReadOnlySpan<byte> message, int recipient = 0);

    /// <summary>Leaves room and service.</summary>
    void ShutDown();

    /// <summary>A player is in the room now: first the local one, then those who were there already, later newcomers.</summary>
    event Action<int>? PlayerJoined;
    /// <summary>A player has left the room, and whether a broken connection was to blame. The server judges an abandoned fight by the same.</summary>
    event Action<int, bool>? PlayerLeft;
    /// <summary>The host left, and this player decides from now on.</summary>
    event Action<int>? BecameHost;
    /// <summary>The connection has ended by itself, after the service had answered.</summary>
    event Action? ConnectionLost;
    event Action<IReadOnlyList<RoomInfo>>? RoomsChanged;
    /// <summary>A message and the number of its sender, which the service guarantees.</summary>
    event Action<int, byte[]>? Received;
}
