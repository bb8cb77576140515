using System.Diagnostics;
using System.Text.Json.Nodes;

namespace Strovia.Engine;

/// <summary>Speaks with the room service over a connection that it opens on the first request.</summary>
public sealed class RoomClient(Func<IRoomConnection> createConnection) : IRoomClient
{
    private const double PingSeconds = 1, MaxSilenceSeconds = 10;

    private readonly List<int> playerNumbers = [];
    private readonly List<RoomMessage> queuedRequests = [];
    private IRoomConnection? connection;
    private RoomAnswer? lobbyAnswer, roomAnswer;
    private IReadOnlyDictionary<int, int> roundTripsMs = new Dictionary<int, int>();
    private long pingSentAt, lastHeardAt;
    private int serviceRoundTripMs;
    private bool isPingAnswered = true, hasServiceAnswered;

    public bool IsConnected { get; private set; }
    public RoomInfo? Room { get; private set; }
    public IReadOnlyList<int> PlayerNumbers => playerNumbers;
    public int LocalPlayerNumber { get; private set; }
    public int HostNumber { get; private set; }
    public double ServiceRoundTripSeconds => serviceRoundTripMs / 1000.0;
    public double SecondsSinceLastMessage => Stopwatch.GetElapsedTime(lastHeardAt).TotalSeconds;
    public string ConnectionType => LocalPlayerNumber == HostNumber ? "None" : "Relayed";
    public string NatType => "OpenInternet";                 // all go through the service, which everybody reaches

    public event Action<int>? PlayerJoined, BecameHost;
    public event Action<int, bool>? PlayerLeft;
    public event Action? ConnectionLost;
    public event Action<IReadOnlyList<RoomInfo>>? RoomsChanged;
    public event Action<int, byte[]>? Received;

    public double GetRoundTripSeconds(int player) =>
        player == HostNumber || !roundTripsMs.TryGetValue(player, out int playerTripMs) || !roundTripsMs.TryGetValue(HostNumber, out int hostTripMs) ? 0
            : (playerTripMs + hostTripMs) / 1000.0;

    // ---- What the game asks ----

    public RoomAnswer JoinLobby(string lobby) => SendRequest(ref lobbyAnswer, new("lobby") { Text = lobby });
    public RoomAnswer Enter(RoomRequest request) => SendRequest(ref roomAnswer, new("start") { Request = request });

    private RoomAnswer SendRequest(ref RoomAnswer? pendingAnswer, RoomMessage request)
    {
        pendingAnswer?.Complete(RoomAnswer.Cancelled);
        RoomAnswer answer = pendingAnswer = new();
        if (connection == null) OpenConnection();
        if (IsConnected) connection!.Send(request);
        else queuedRequests.Add(request);
        return answer;
    }

    public bool SetProperties(JsonObject changes)
    {
        if (!((IRoomClient)this).IsHost) return false;
        connection!.Send(new("set") { Properties = (JsonObject)changes.DeepClone() });
        return true;
    }

    public void Send(ReadOnlySpan<byte> message, int recipient = 0)
    {
        if (Room != null) connection!.Send(new("say") { Player = recipient, Data = message.ToArray() });
    }

    public void ShutDown() => CloseConnection(RoomAnswer.Cancelled);

    // ---- The connection ----

    private void OpenConnection()
    {
        IRoomConnection newConnection = connection = createConnection();
        newConnection.Opened += () =>
        {
            if (newConnection != connection) return;
            IsConnected = true;
            foreach (RoomMessage request in queuedRequests) newConnection.Send(request);
            queuedRequests.Clear();
        };
        newConnection.Received += message => { if (newConnection == connection) Receive(message); };
        newConnection.Closed += () => { if (newConnection == connection) OnConnectionLost(); };
        World.BeforeUpdate += Update;
        (lastHeardAt, hasServiceAnswered) = (Stopwatch.GetTimestamp(), false);
        newConnection.Connect();
    }

    private void Update()
    {
        // In a room ResumableConnection gives up.
        if (SecondsSinceLastMessage > (Room == null ? MaxSilenceSeconds : ResumableConnection.TimeoutSeconds + MaxSilenceSeconds))
        {
            OnConnectionLost();
            return;
        }
        if (!IsConnected || !isPingAnswered || Stopwatch.GetElapsedTime(pingSentAt).TotalSeconds < PingSeconds) return;
        (pingSentAt, isPingAnswered) = (Stopwatch.GetTimestamp(), false);
        connection!.Send(new("ping") { RoundTripMs = serviceRoundTripMs });
    }

    private void OnConnectionLost()
    {
        bool wasConnected = hasServiceAnswered;
        CloseConnection(RoomAnswer.Unreachable);
        if (wasConnected) ConnectionLost?.Invoke();
    }

    private void CloseConnection(string reason)
    {
        if (connection == null) return;
        World.BeforeUpdate -= Update;
        connection.Close();
        connection = null;
        (IsConnected, isPingAnswered, Room, LocalPlayerNumber, HostNumber) = (false, true, null, 0, 0);
        playerNumbers.Clear();
        queuedRequests.Clear();
        lobbyAnswer?.Complete(reason);
        roomAnswer?.Complete(reason);
    }

    // ---- What the service tells ----

    private void Receive(RoomMessage message)
    {
        (lastHeardAt, hasServiceAnswered) = (Stopwatch.GetTimestamp(), true);
        if (!IsValid(message)) return;
        switch (message.Kind)
        {
            case "lobby":
                lobbyAnswer?.Complete("");
                RoomsChanged?.Invoke(message.Rooms);
                break;
            case "in": OnEnteredRoom(message); break;
            case "failed": roomAnswer?.Complete(message.Text, message.Room); break;
            case "room": Room = message.Room; break;
            case "joined":
                playerNumbers.Add(message.Player);
                playerNumbers.Sort();
                UpdatePlayerCount();
                PlayerJoined?.Invoke(message.Player);
                break;
            case "left": OnPlayerLeft(message.Player, message.Host, message.IsExcused); break;
            case "say": Received?.Invoke(message.Player, message.Data); break;
            case "pong":
                isPingAnswered = true;
                roundTripsMs = message.RoundTripsMs;
                serviceRoundTripMs = Math.Max(1, (int)Stopwatch.GetElapsedTime(pingSentAt).TotalMilliseconds);
                break;
        }
    }

    /// <summary>Anybody may run the service, so messages in an impossible order are ignored.</summary>
    private bool IsValid(RoomMessage message) => message.Kind switch
    {
        "in" => Room == null && message.Room != null && message.Players.Contains(message.Player) && message.Players.All(static p => p > 0),
        "joined" => Room != null && message.Player > 0 && !playerNumbers.Contains(message.Player),
        "left" => Room != null && message.Player != LocalPlayerNumber && playerNumbers.Contains(message.Player),
        "room" => Room != null && message.Room != null,
        "say" => Room != null && playerNumbers.Contains(message.Player),
        _ => true,
    };

    private void OnEnteredRoom(RoomMessage message)
    {
        (LocalPlayerNumber, HostNumber, Room) = (message.Player, message.Host, message.Room);
        playerNumbers.AddRange(message.Players);
        roomAnswer?.Complete("");
        PlayerJoined?.Invoke(LocalPlayerNumber);
        foreach (int player in message.Players)
            if (player != LocalPlayerNumber) PlayerJoined?.Invoke(player);
    }

    private void OnPlayerLeft(int player, int host, bool isExcused)
    {
        bool wasHost = player == HostNumber;
        HostNumber = host;
        playerNumbers.Remove(player);
        UpdatePlayerCount();
        PlayerLeft?.Invoke(player, isExcused);
        if (wasHost && LocalPlayerNumber == HostNumber) BecameHost?.Invoke(LocalPlayerNumber);
    }

    private void UpdatePlayerCount() => Room = Room! with { PlayerCount = playerNumbers.Count };
}
