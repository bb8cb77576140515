using System.Text.Json.Nodes;

namespace Strovia.Engine;

/// <summary>A room as others see it: how many are in it, and what its host tells about it.</summary>
public sealed record RoomInfo(string Name, int PlayerCount, int MaxPlayers, JsonObject Properties)
{
    public bool Has(string property) => Properties.ContainsKey(property);
    public int GetNumber(string property) => Properties[property] is JsonValue v && v.TryGetValue(out int n) ? n : 0;
    public string GetText(string property) => Properties[property] is JsonValue v && v.TryGetValue(out string? text) ? text : "";
    public bool IsTrue(string property) => Properties[property] is JsonValue v && v.TryGetValue(out bool isTrue) && isTrue;
}
