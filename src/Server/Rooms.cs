namespace Strovia.Server;

/// <summary>The WebSocket service for the rooms in which people play together. Players need a session.</summary>
/// <param name="known">What an account is called, and how it is rated.</param>
/// <param name="far">Asks the players' own server; null if this is it.</param>
internal sealed class Rooms(Func<string, (string Name, int Elo)?> known, FarReferee? far, CancellationToken end, params IRoomWitness[] witnesses)
{
    /// <summary>A game that looks for an opponent has four connections.</summary>
    private const int LongestText = 2 * RoomRelay.LargestMessage, MostLines = 12;
    private static readonly TimeSpan patience = TimeSpan.FromSeconds(15);       // a player's machine says something each second

    public RoomRelay Relay { get; } = new(restBetweenLists: TimeSpan.FromSeconds(0.5), witnesses: witnesses);
    /// <summary>By account, then by the number that the game has given its connection.</summary>
    private readonly Dictionary<string, Dictionary<string, Seat>> seats = [];

    public Lines Lines { get; } = new(MostLines, LongestText, patience, end);

    public Task Accept(HttpContext http) => Lines.Accept(http, Guest.Of(http).Account, async (account, line, gone) =>
    {
        string number = http.Request.Query["seat"].ToString();
        if (FindSeat(http, account, number, line) is not { } seat)
        {
            line.Send(new RoomMessage("gone").WriteShared());
            await line.Run(static _ => default, gone);
            return;
        }
        Lines.Add(account, line);
        bool isGoodbye = false;
        try
        {
            isGoodbye = await line.Run(async text =>
            {
                if (RoomMessage.Read(text) is not { } message) return;
                if (far != null && message.Wish is { } wish) message = new(message.Kind) { Wish = await far.Prepare(wish, account) };
                Sign(message.Wish?.Properties, account);
                Sign(message.Properties, account);
                seat.Receive(line, message);
            }, gone);
        }
        finally
        {
            await seat.Leave(line, isGoodbye, end);
            GiveAway(account, number, seat);
        }
    });

    /// <summary>Replaces name and rating by those of the account, so that no host poses as somebody else.</summary>
    private void Sign(JsonObject? properties, string account)
    {
        if (properties == null || !(properties.ContainsKey("name") || properties.ContainsKey("rating")) || known(account) is not var (name, elo)) return;
        (properties["name"], properties["rating"]) = (name, elo);
    }

    /// <summary>A new seat, or that of before the connection broke; null if it is gone.</summary>
    private Seat? FindSeat(HttpContext http, string account, string number, TextLine line)
    {
        int? heard = Number("heard");
        lock (seats)
        {
            Dictionary<string, Seat>? own = seats.GetValueOrDefault(account);
            if (heard is { } count) return own?.GetValueOrDefault(number) is { } left && left.ComeBack(line, count, Number("try")) ? left : null;
            foreach (Seat old in own?.Values.ToArray() ?? []) old.End();        // the game was started anew
            Guest guest = Guest.Of(http);
            var seat = new Seat(line, isKept: number != "", send => Relay.Enter(send, account, Guests.Network(guest.Home)));
            if (number == "") return seat;
            if (own == null) seats[account] = own = [];
            own[number] = seat;
            return seat;
        }

        int? Number(string name) => int.TryParse(http.Request.Query[name], NumberStyles.None, CultureInfo.InvariantCulture, out int n) ? n : null;
    }

    private void GiveAway(string account, string number, Seat seat)
    {
        lock (seats)
            if (seat.IsOver && seats.TryGetValue(account, out Dictionary<string, Seat>? own) && own.GetValueOrDefault(number) == seat
                && own.Remove(number) && own.Count == 0) seats.Remove(account);
    }
}
