using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;

namespace Strovia.Engine;

/// <summary>
/// What a player's machine and the room service tell each other. The machine says "lobby" (Text), "start" (Wish), "set" (Properties),
/// "say" (Player it is for, 0 = all others; Data) and "ping" (Trip). The service says "lobby" (Text, Rooms), "in" (Player, Host, Players,
/// Room), "failed" (Text, Room), "joined" (Player), "left" (Player, Host, IsCutOff), "room" (Room), "say" (Player it comes from; Data) and "pong" (Trips).
/// "Ping" and "pong" also confirm how many messages have arrived (Player), and so does "back", with which the service greets whoever comes
/// back after a break; "gone" says that it has given his place away.
/// </summary>
public sealed class RoomMessage(string kind)
{
    private static readonly JsonSerializerOptions options = new()
    {
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingDefault,
        RespectNullableAnnotations = true,
        RespectRequiredConstructorParameters = true,
        AllowDuplicateProperties = false,                   // the second one would only be found later, in the middle of a change
    };

    private byte[]? bytes;

    public string Kind { get; } = kind;
    public int Player { get; init; }
    public int Host { get; init; }
    /// <summary>It isn't the player's fault that he is gone, in the eyes of the service: a line broke, his own or that of whoever is told.</summary>
    public bool IsCutOff { get; init; }
    public string Text { get; init; } = "";
    public byte[] Data { get; init; } = [];
    /// <summary>Older games mark their signs of life with it, and don't count them.</summary>
    public bool MayBeLost { get; init; }
    public RoomWish? Wish { get; init; }
    public JsonObject? Properties { get; init; }
    public RoomInfo? Room { get; init; }
    public IReadOnlyList<RoomInfo> Rooms { get; init; } = [];
    public IReadOnlyList<int> Players { get; init; } = [];
    /// <summary>Milliseconds from the sender to the service and back.</summary>
    public int Trip { get; init; }
    /// <summary>The same of everybody in the room, by number.</summary>
    public IReadOnlyDictionary<int, int> Trips { get; init; } = new Dictionary<int, int>();

    /// <summary>Both sides count it, so that it is sent again if a break has swallowed it.</summary>
    public bool Counts() => Kind is not ("lobby" or "ping" or "pong" or "back" or "gone");

    public string Write() => JsonSerializer.Serialize(this, options);
    /// <summary>The same, written once for all who get it.</summary>
    public byte[] WriteShared() => bytes ??= JsonSerializer.SerializeToUtf8Bytes(this, options);

    /// <summary>Null for what is no message.</summary>
    public static RoomMessage? Read(string text)
    {
        try
        {
            var message = JsonSerializer.Deserialize<RoomMessage>(text, options);
            if (message == null || message.Rooms.Contains(null)) return null;
            foreach (JsonObject? said in (JsonObject?[])[message.Properties, message.Wish?.Properties, message.Room?.Properties])
                StrictJson.Check(said);
            foreach (RoomInfo room in message.Rooms) StrictJson.Check(room.Properties);
            return message;
        }
        catch (Exception e) when (e is JsonException or ArgumentException) { return null; }
    }
}
