namespace Strovia.Engine;

/// <summary>The connection to the room service over a WebSocket.</summary>
public sealed class WebRoomLine : IRoomLine
{
    private readonly IWebSocket socket;

    public WebRoomLine(IWebSocket socket)
    {
        this.socket = socket;
        socket.Opened += () => Opened?.Invoke();
        socket.Closed += (_, _) => Closed?.Invoke();
        socket.Received += text => { if (RoomMessage.Read(text) is { } message) Received?.Invoke(message); };
    }

    public event Action? Opened;
    public event Action<RoomMessage>? Received;
    public event Action? Closed;

    public void Connect() => socket.Connect();
    public void Send(RoomMessage message) => socket.Send(message.Write());
    public void Close() => socket.Close();
    public void Cut() => socket.Cut();
}
