using System.Text.Json.Nodes;

namespace Strovia.Engine;

/// <summary>
/// A connection of this machine to the room service: it watches the rooms of a lobby, or takes part in one room. Everything it reports
/// comes on the main thread.
/// </summary>
public interface IRunner
{
    /// <summary>The connection stands.</summary>
    bool IsRunning { get; }
    /// <summary>Null outside of rooms.</summary>
    RoomInfo? Room { get; }

    /// <summary>Numbers of those in the room, from 1, in ascending order.</summary>
    IReadOnlyList<int> ActivePlayers { get; }
    /// <summary>This player's number; 0 outside of rooms.</summary>
    int LocalPlayer { get; }
    /// <summary>Who decides for the room: the one who opened it, and after him whoever has been there for longest.</summary>
    int Host { get; }
    bool HasAuthority => LocalPlayer != 0 && LocalPlayer == Host;

    /// <summary>Seconds from a player to the host and back; 0 for the host, for strangers, and before it was measured.</summary>
    double RoundTrip(int player);
    /// <summary>Seconds to the service and back; 0 before it was measured.</summary>
    double ServiceRoundTrip { get; }
    /// <summary>Seconds since the service was heard last. It answers every second.</summary>
    double Silence { get; }
    /// <summary>"Relayed", or "None" for the one who hosts.</summary>
    string ConnectionType { get; }
    string NatType { get; }

    /// <summary>From now on <see cref="RoomsChanged"/> tells about the rooms that were opened for this lobby.</summary>
    RoomAnswer JoinLobby(string lobby);
    RoomAnswer Start(RoomWish wish);
    /// <summary>Adds or replaces what the room tells about itself. Only the host may.</summary>
    bool SetProperties(JsonObject changes);

    /// <summary>Sends to all others, or to one. Messages arrive in order.</summary>
    void Send(ReadOnlySpan<byte> message, int to = 0);

    /// <summary>Leaves room and service.</summary>
    void ShutDown();

    /// <summary>Somebody is in the room now; at first oneself, then those who were there.</summary>
    event Action<int>? Joined;
    /// <summary>Somebody is gone, and whether a line was to blame. Who wins a fight that he has left is judged by the same.</summary>
    event Action<int, bool>? Left;
    /// <summary>The host left, and this player decides from now on.</summary>
    event Action<int>? HostChanged;
    /// <summary>The connection has ended by itself, after the service had answered.</summary>
    event Action? Lost;
    event Action<IReadOnlyList<RoomInfo>>? RoomsChanged;
    /// <summary>A message and who sent it; the service vouches for him.</summary>
    event Action<int, byte[]>? Received;
}
