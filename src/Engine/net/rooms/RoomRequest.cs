using System.Text.Json.Nodes;
using System.Text.Json.Serialization;

namespace Strovia.Engine;

/// <summary>The room that a player wants to enter. All but name and code counts only if it has to be opened first.</summary>
public sealed record RoomRequest(string Name, RoomMode Mode = RoomMode.EnterOrOpen)
{
    /// <summary>The lobby whose visitors see the room in their lists.</summary>
    public string Lobby { get; init; } = "";
    /// <summary>The code that others need to enter. The service never sends it to anybody.</summary>
    public string Code { get; init; } = "";
    public int MaxPlayers { get; init; } = 2;
    /// <summary>Matchmaking: if another player of the lobby already waits in a room, join that one instead of opening this.</summary>
    [JsonPropertyName("SeeksCompany")]
    public bool CanJoinWaitingRoom { get; init; }
    /// <summary>Whole numbers, texts, true and false.</summary>
    public JsonObject Properties { get; init; } = [];
}
