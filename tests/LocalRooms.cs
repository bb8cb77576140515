namespace Strovia.Tests;

/// <summary>A room service inside this process.</summary>
internal sealed class LocalRooms
{
    private readonly RoomRelay relay = new();

    /// <param name="account">A new one if it is left out.</param>
    public IRoomLine NewLine(string? account = null) => new Line(relay, account ?? $"{Guid.NewGuid()}");
    public IRunner NewRunner(string? account = null) => new Runner(() => NewLine(account));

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
