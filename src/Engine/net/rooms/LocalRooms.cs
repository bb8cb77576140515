namespace Strovia.Engine;

/// <summary>A room service inside this process.</summary>
public sealed class LocalRooms
{
    private readonly RoomRelay relay = new();

    public IRoomLine NewLine() => new Line(relay);
    public IRunner NewRunner() => new Runner(NewLine);

    private sealed class Line(RoomRelay relay) : IRoomLine
    {
        private RoomRelay.Visitor? visitor;

        public event Action? Opened;
        public event Action<RoomMessage>? Received;
        public event Action? Closed { add { } remove { } }

        public void Connect()
        {
            visitor = relay.Enter(message => World.Post(() => { if (visitor != null) Received?.Invoke(message); }));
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
