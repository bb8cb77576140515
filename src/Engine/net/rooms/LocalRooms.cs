namespace Strovia.Engine;

/// <summary>A room service inside this process.</summary>
public sealed class LocalRooms
{
    private readonly RoomRelay relay = new();

    public IRoomLine NewLine(string account = "") => new Line(relay, account);
    public IRunner NewRunner(string account = "") => new Runner(() => NewLine(account));

    private sealed class Line(RoomRelay relay, string account) : IRoomLine
    {
        private RoomRelay.Visitor? visitor;

        public event Action? Opened;
        public event Action<RoomMessage>? Received;
        public event Action? Closed { add { } remove { } }

        public void Connect()
        {
            visitor = relay.Enter(message => World.Post(() => { if (visitor != null) Received?.Invoke(message); }), account);
            World.Post(() => Opened?.Invoke());
        }

        public void Send(RoomMessage message) => visitor?.Receive(message);

        public void Close()
        {
            visitor?.Leave();
            visitor = null;
        }
    }
}
