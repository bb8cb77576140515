namespace Strovia.Server;

/// <summary>Answers as the game reads them.</summary>
internal static class Answer
{
    public static JsonObject Ok(params IEnumerable<(string Name, JsonNode? Value)> members) =>
        new([new("state", "ok"), .. members.Select(static member => KeyValuePair.Create(member.Name, member.Value))]);

    /// <summary>The player lacks what it costs, or may not have it.</summary>
    public static JsonObject Refuse(string reason) => new() { ["state"] = "ng", ["message"] = reason };

    /// <summary>For requests that the game itself never sends.</summary>
    public static JsonObject Error(string error) => new() { ["state"] = error, ["message"] = error };

    public static JsonArray ToJsonArray(IEnumerable<string> texts) => new([.. texts.Select(t => (JsonNode)t)]);
}
