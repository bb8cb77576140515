namespace Strovia.Game.online;

/// <summary>The way to the rooms of the server on which this device plays.</summary>
public static class RoomService
{
    public static IRunner Open() => new Runner(NewLine);

    /// <summary>The address holds the session: never log it.</summary>
    public static IRoomLine NewLine() => string.IsNullOrEmpty(HLServer.host) || HLAuth.token() is not { Length: > 0 } token
        ? new NoRoomLine()
        : new WebRoomLine(new WebLine($"{HLServer.wsprotocol}://{HLServer.host}/rooms?token={Uri.EscapeDataString(token)}"));
}
