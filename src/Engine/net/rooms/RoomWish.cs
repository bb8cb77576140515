using System.Text.Json.Nodes;

namespace Strovia.Engine;

/// <summary>The room that somebody wants to be in. All but name and code counts only when it has to be opened.</summary>
public sealed record RoomWish(string Name, RoomMode Mode = RoomMode.Auto)
{
    /// <summary>The lobby whose visitors see the room in their lists.</summary>
    public string Lobby { get; init; } = "";
    /// <summary>Closes a room to all who don't know it. It never leaves the service.</summary>
    public string Code { get; init; } = "";
    public int MaxPlayers { get; init; } = 2;
    /// <summary>Whoever opens a room while somebody else of the lobby waits in his comes to him: else both would wait alone.</summary>
    public bool SeeksCompany { get; init; }
    /// <summary>Whole numbers, texts, true and false.</summary>
    public JsonObject Properties { get; init; } = [];
}
