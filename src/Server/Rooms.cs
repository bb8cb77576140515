using Microsoft.AspNetCore.Http;
using Strovia.Engine;

namespace Strovia.Server;

/// <summary>The rooms in which people play together. Only players with a session come in.</summary>
internal sealed class Rooms(Func<string, Task<bool>> isSession)
{
    private const int LongestText = 2 * RoomRelay.LargestMessage;
    private static readonly TimeSpan patience = TimeSpan.FromSeconds(15);       // a player's machine says something each second

    private readonly RoomRelay relay = new();

    public async Task Accept(HttpContext http)
    {
        if (!http.WebSockets.IsWebSocketRequest)
        {
            http.Response.StatusCode = StatusCodes.Status400BadRequest;
            return;
        }
        if (!await isSession(http.Request.Query["token"].ToString()))
        {
            http.Response.StatusCode = StatusCodes.Status403Forbidden;
            return;
        }
        var line = new TextLine(await http.WebSockets.AcceptWebSocketAsync(), LongestText, patience);
        RoomRelay.Visitor visitor = relay.Enter(message =>
        {
            if (!message.MayBeLost || !line.IsSlow) line.Send(message.Write());
        });
        try
        {
            await line.Run(text => { if (RoomMessage.Read(text) is { } message) visitor.Receive(message); }, http.RequestAborted);
        }
        finally { visitor.Leave(); }
    }
}
