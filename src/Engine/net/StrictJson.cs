using System.Text.Json;
using System.Text.Json.Nodes;

namespace Strovia.Engine;

/// <summary>
/// JSON from strangers, as players are to a server, and a friend's server to its players. Some faults would only show when somebody looks for
/// a value, in the middle of a change: a name that comes twice, and half a letter.
/// </summary>
public static class StrictJson
{
    public static readonly JsonDocumentOptions Options = new() { AllowDuplicateProperties = false };

    /// <exception cref="JsonException">It can't be read as a whole.</exception>
    public static JsonNode? Read(string text)
    {
        JsonNode? node = JsonNode.Parse(text, documentOptions: Options);
        return text.Contains("\\u", StringComparison.Ordinal) ? Check(node) : node;           // only there half a letter can hide
    }

    /// <summary>The same node, when all of its texts are whole.</summary>
    /// <exception cref="JsonException">One isn't.</exception>
    public static JsonNode? Check(JsonNode? node)
    {
        try
        {
            LookAtAll(node);
            return node;
        }
        catch (InvalidOperationException e)
        {
            throw new JsonException(e.Message, e);
        }
    }

    /// <summary>A value of an object; null when it has none, or when that isn't an object at all.</summary>
    public static JsonNode? In(this JsonNode? of, string member) => (of as JsonObject)?[member];

    private static void LookAtAll(JsonNode? node)
    {
        if (node is JsonObject members) foreach ((_, JsonNode? value) in members) LookAtAll(value);
        else if (node is JsonArray values) foreach (JsonNode? value in values) LookAtAll(value);
        else if (node is JsonValue text && text.GetValueKind() == JsonValueKind.String) text.GetValue<string>();
    }
}
