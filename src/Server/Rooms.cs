using System.Globalization;
using Microsoft.AspNetCore.Http;
using Strovia.Engine;

namespace Strovia.Server;

/// <summary>The rooms in which people play together. Only players with a session come in.</summary>
/// <param name="whoIs">Tells the account of a session; null for one that nobody knows.</param>
/// <param name="end">Ends all lines.</param>
internal sealed class Rooms(Func<string, Task<string?>> whoIs, Limits limits, IRoomWitness witness, CancellationToken end)
{
    /// <summary>
    /// A fight with many keys and a checkpoint sends some thirty messages a second, the host of a tour twice as many. A game that looks for an
    /// opponent has four lines.
    /// </summary>
    private const int LongestText = 2 * RoomRelay.LargestMessage, MessagesPerSecond = 150, MostLines = 12;
    private static readonly TimeSpan patience = TimeSpan.FromSeconds(15);       // a player's machine says something each second

    private readonly RoomRelay relay = new(restBetweenLists: TimeSpan.FromSeconds(0.5), witness: witness);
    private readonly Lines open = new(MostLines);

    private readonly Dictionary<string, Seat> seats = [];

    public int Playing => relay.Playing;

    public async Task Accept(HttpContext http)
    {
        if (!http.WebSockets.IsWebSocketRequest)
        {
            http.Response.StatusCode = StatusCodes.Status400BadRequest;
            return;
        }
        if (await whoIs(http.Request.Query["token"].ToString()) is not { } account)
        {
            http.Response.StatusCode = StatusCodes.Status403Forbidden;
            return;
        }
        if (!limits.MayConnect(account, http)) return;
        var line = new TextLine(await http.WebSockets.AcceptWebSocketAsync(), LongestText, patience, MessagesPerSecond);
        using var gone = CancellationTokenSource.CreateLinkedTokenSource(http.RequestAborted, end);
        if (FindSeat(http, account, line) is not { } seat)
        {
            line.Send(new RoomMessage("gone").WriteShared());
            await line.Run(static _ => { }, gone.Token);
            return;
        }
        open.Add(account, gone);
        bool isGoodbye = false;
        try
        {
            isGoodbye = await line.Run(text => { if (RoomMessage.Read(text) is { } message) seat.Receive(line, message); }, gone.Token);
        }
        finally { await seat.Leave(line, !open.Remove(account, gone) || isGoodbye, end); }
    }

    /// <summary>A new place, or the one that he had before his line broke; null when that is gone.</summary>
    private Seat? FindSeat(HttpContext http, string account, TextLine line)
    {
        IQueryCollection asked = http.Request.Query;
        string number = asked["seat"].ToString(), name = $"{account} {number}", home = Limits.Home(http);
        bool comesBack = int.TryParse(asked["heard"], NumberStyles.None, CultureInfo.InvariantCulture, out int heard);
        lock (seats)
        {
            foreach ((string left, Seat old) in seats)
            {
                if (!comesBack && left.StartsWith(account + " ", StringComparison.Ordinal)) old.End();      // he has started anew
                if (old.IsOver) seats.Remove(left);
            }
            if (comesBack) return seats.TryGetValue(name, out Seat? own) && own.ComeBack(line, heard) ? own : null;
            var seat = new Seat(line, isKept: number != "", send => relay.Enter(send, account, home));
            if (number != "") seats[name] = seat;
            return seat;
        }
    }
}
