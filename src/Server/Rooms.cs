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
        await open.Hold(account, gone, () => Talk(line, account, Limits.Home(http), gone.Token));
    }

    private async Task Talk(TextLine line, string account, string home, CancellationToken gone)
    {
        RoomRelay.Visitor visitor = relay.Enter(message =>
        {
            if (message.Kind == "lobby") line.SendNewest(message.Kind, message.WriteShared);
            else if (!message.MayBeLost || !line.IsSlow) line.Send(message.WriteShared());
        }, account, home);
        try
        {
            await line.Run(text => { if (RoomMessage.Read(text) is { } message) visitor.Receive(message); }, gone);
        }
        finally { visitor.Leave(); }
    }
}
