using System.Text.Json.Nodes;

namespace Strovia.Game.core;

public static class JTokenExtensions
{
    /// <summary>
    /// The same content in one fixed order: members by name, elements of lists by their text. Two records that differ only in order
    /// become equal.
    /// </summary>
    public static JsonNode? Normalize(this JsonNode? token) => token switch
    {
        JsonObject { Count: > 0 } o =>
            new JsonObject(o.OrderBy(p => p.Key, StringComparer.OrdinalIgnoreCase).Select(p => KeyValuePair.Create(p.Key, p.Value.Normalize()))),
        JsonArray { Count: > 0 } a =>
            new JsonArray([.. a.Select(Normalize).OrderBy(t => t?.ToJsonString() ?? "null", StringComparer.Ordinal)]),
        _ => token?.DeepClone(),
    };
}
