using System.Text.Json.Nodes;

namespace Strovia.Engine;

/// <summary>The room that somebody wants to be in. All but the name counts only when it has to be opened.</summary>
public sealed record RoomWish(string Name, RoomMode Mode = RoomMode.Auto)
{
    /// <summary>The lobby whose visitors see the room in their lists.</summary>
    public string Lobby { get; init; } = "";
    public int MaxPlayers { get; init; } = 2;
    /// <summary>Whole numbers, texts, true and false.</summary>
    public JsonObject Properties { get; init; } = [];
}
