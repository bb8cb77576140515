using System.Text.Json.Nodes;

namespace Strovia.Engine;

/// <summary>A room as others see it: how many are in it, and what its host tells about it.</summary>
public sealed record RoomInfo(string Name, int PlayerCount, int MaxPlayers, JsonObject Properties)
{
    public bool Has(string property) => Properties.ContainsKey(property);
    public int Number(string property) => Properties[property] is JsonValue v && v.TryGetValue(out int n) ? n : 0;
    public string Text(string property) => Properties[property] is JsonValue v && v.TryGetValue(out string? text) ? text : "";
    public bool Is(string property) => Properties[property] is JsonValue v && v.TryGetValue(out bool on) && on;
}
