namespace Strovia.Tests.online;

/// <summary>
/// A player's connection and computer: round-trip time in milliseconds, share of lost messages, seconds of silence in each twenty, and pictures per
/// second.
/// </summary>
internal sealed record Distance(int Delay = 40, double Loss = 0, double Pause = 0, int Pictures = 60);

/// <summary>
/// Whole games that play each other over bad connections and on slow computers. Time is simulated, so a match takes a moment and is deterministic.
/// </summary>
internal sealed class DistantRoom : IDisposable
{
    private const double PauseEvery = 20;
    /// <summary>Seconds after a connection loss until the clocks are synchronised again.</summary>
    private const double Settling = 4;

    private sealed class Copy
    {
        private readonly Type player = GameBeside.Load(typeof(DistantPlayer));
        public readonly Action<int, int, int, string, Func<Action<string>, Action<string>>> Arrive;
        public readonly Func<double, string[]> Frame;
        public readonly Func<bool?> Lives;
        public readonly Action Leave;

        public Copy()
        {
            (Arrive, Frame) = (Get<Action<int, int, int, string, Func<Action<string>, Action<string>>>>("Arrive"), Get<Func<double, string[]>>("Frame"));
            (Lives, Leave) = (Get<Func<bool?>>("Lives"), Get<Action>("Leave"));
        }

        private T Get<T>(string member) where T : Delegate => player.GetMethod(member)!.CreateDelegate<T>();
    }

    /// <param name="Shift">Offset in seconds, so that connections don't all break together.</param>
    private sealed record Guest(Copy Game, Distance How, int Shift)
    {
        public double Last, Next;
    }

    /// <summary>Kept for the next test, since they take a while to load.</summary>
    private static readonly List<Copy> copies = [];

    private readonly LocalRooms rooms = new();
    private readonly List<Guest> guests = [];
    private Dice dice;

    /// <param name="tour">The stage on which a tour begins; 0 for duels.</param>
    public DistantRoom(int seed, int tour, params (string Team, Distance How)[] people)
    {
        World.Reset();
        dice = new((ulong)seed);
        foreach ((string team, Distance how) in people)
        {
            int number = guests.Count + 1, draws = 10 * seed + number;
            if (copies.Count < number) copies.Add(new());
            Guest guest = new(copies[number - 1], how, draws * 7 % (int)PauseEvery) { Last = Now, Next = Now };
            guests.Add(guest);
            guest.Game.Arrive(number, draws, tour, team, hear => Connect(guest, draws, hear));
            Play(2);                                        // so that the first one becomes the host
        }
    }

    public double Now { get; private set; }

    /// <summary>A player's number, and what that game reports.</summary>
    public event Action<int, string> Told;

    /// <summary>Each player's fighter is knocked out on the player's own machine, but the fight goes on.</summary>
    public bool IsOverForAll => guests.TrueForAll(static g => g.Game.Lives() == false);

    /// <summary>A player's connection is silent, or was a moment ago.</summary>
    public bool HasBreak => guests.Exists(g => g.How.Pause > 0 && (Now + g.Shift) % PauseEvery < g.How.Pause + Settling);

    private Action<string> Connect(Guest guest, int seed, Action<string> hear)
    {
        var line = new RoughLine(rooms.NewLine(), guest.How.Delay / 1000.0, guest.How.Loss, seed, () => Now + guest.Shift, guest.How.Pause);
        line.Received += message => hear(message.Write());
        line.Connect();
        return text =>
        {
            if (text == "") line.Close();
            else line.Send(RoomMessage.Read(text));
        };
    }

    public void Play(double seconds)
    {
        for (double end = Now + seconds; guests.MinBy(static g => g.Next) is var next && next.Next <= end;)
        {
            Now = next.Next;
            World.Step();                                   // the connections are simulated in this copy
            string[] news = next.Game.Frame(Now - next.Last);
            next.Last = Now;
            next.Next = Now + (.7 + dice.Next(60) / 100.0) / next.How.Pictures;
            foreach (string line in news) Told?.Invoke(guests.IndexOf(next) + 1, line);
        }
    }

    public void Dispose()
    {
        foreach (Guest guest in guests) guest.Game.Leave();
        World.Reset();
    }
}
