namespace Strovia.Server;

/// <summary>The rooms in which people play together. Only players with a session come in.</summary>
/// <param name="known">What an account is called, and how it is rated.</param>
/// <param name="far">Asks the server whose players come here; null on their own one.</param>
/// <param name="end">Ends all lines.</param>
internal sealed class Rooms(Func<string, (string Name, int Elo)?> known, FarReferee? far, CancellationToken end, params IRoomWitness[] witnesses)
{
    /// <summary>A game that looks for an opponent has four lines.</summary>
    private const int LongestText = 2 * RoomRelay.LargestMessage, MostLines = 12;
    private static readonly TimeSpan patience = TimeSpan.FromSeconds(15);       // a player's machine says something each second

    public RoomRelay Relay { get; } = new(restBetweenLists: TimeSpan.FromSeconds(0.5), witnesses: witnesses);
    /// <summary>By account, and there by the number that a game has given its line.</summary>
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

    /// <summary>No host shows the name or the rating of somebody else beside his room.</summary>
    private void Sign(JsonObject? properties, string account)
    {
        if (properties == null || !(properties.ContainsKey("name") || properties.ContainsKey("rating")) || known(account) is not var (name, elo)) return;
        (properties["name"], properties["rating"]) = (name, elo);
    }

    /// <summary>A new place, or the one that he had before his line broke; null when that is gone.</summary>
    private Seat? FindSeat(HttpContext http, string account, string number, TextLine line)
    {
        int? heard = Number("heard");
        lock (seats)
        {
            Dictionary<string, Seat>? own = seats.GetValueOrDefault(account);
            if (heard is { } count) return own?.GetValueOrDefault(number) is { } left && left.ComeBack(line, count, Number("try")) ? left : null;
            foreach (Seat old in own?.Values.ToArray() ?? []) old.End();        // he has started anew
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
