namespace Strovia.Server;

/// <summary>Answers as the game reads them.</summary>
internal static class Answer
{
    public static JsonObject Ok(params IEnumerable<(string Name, JsonNode? Value)> said) =>
        new([new("state", "ok"), .. said.Select(static one => KeyValuePair.Create(one.Name, one.Value))]);

    /// <summary>The player lacks what it costs, or may not have it.</summary>
    public static JsonObject No(string why) => new() { ["state"] = "ng", ["message"] = why };

    /// <summary>For requests that the game itself never sends.</summary>
    public static JsonObject Error(string what) => new() { ["state"] = what, ["message"] = what };

    public static JsonArray List(IEnumerable<string> texts) => new([.. texts.Select(t => (JsonNode)t)]);
}
