using System.Text.Json.Nodes;

namespace Strovia.Game.account;

/// <summary>An account as the server hands it out.</summary>
internal sealed record Account(string Id, string Name, string Password, string Token, int Flag)
{
    /// <summary>Null when there is none, or none that anybody could use again. Its number becomes part of the names of what is kept for it, so it must be one.</summary>
    public static Account? Read(JsonNode? user)
    {
        if (user is not JsonObject) return null;
        string Text(string member) => ServerReply.Text(user[member]);
        return Text("id") is not { Length: > 0 and < 20 } id || !id.All(char.IsAsciiDigit) || Text("password") is not { Length: > 0 } password ? null
            : new(id, Text("name"), password, Text("token"), ServerReply.Number(user["flag"]) ?? 0);
    }
}
