using System.Text.Json.Nodes;

namespace Strovia.Game.account;

/// <summary>An account as the server hands it out.</summary>
internal sealed record Account(string Id, string Name, string Password, string Token, int Flag)
{
    /// <summary>Null if there is none, or it has no password. The id must be a number: it becomes part of the names of preferences.</summary>
    public static Account? Read(JsonNode? user)
    {
        if (user is not JsonObject) return null;
        string Text(string member) => ServerReply.Text(user[member]);
        return Text("id") is not { Length: > 0 and < 20 } id || !id.All(char.IsAsciiDigit) || Text("password") is not { Length: > 0 } password ? null
            : new(id, Text("name"), password, Text("token"), ServerReply.Number(user["flag"]) ?? 0);
    }
}
