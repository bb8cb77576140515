using System.Text.Json.Nodes;

namespace Strovia.Game.account;

/// <summary>An account as the server hands it out.</summary>
internal sealed record Account(string Id, string Name, string Password, string Token, int Flag)
{
    /// <summary>Null when there is none.</summary>
    public static Account? Read(JsonNode? user)
    {
        if (user is not JsonObject) return null;
        string Text(string member) => user[member]?.ToString() ?? "";
        return Text("id") == "" ? null : new(Text("id"), Text("name"), Text("password"), Text("token"), ServerReply.Number(user["flag"]) ?? 0);
    }
}
