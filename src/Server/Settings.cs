using Microsoft.Extensions.Logging;

namespace Strovia.Server;

/// <summary>The file settings.json. It can be changed while people play; while it can't be read, the last good version holds.</summary>
internal sealed class Settings(string file, ILogger log) : IRoomInterceptor
{
    public const string TourKey = "hasCOOP", VersusKey = "hasPVP2";
    private static readonly JsonDocumentOptions jsonOptions =
        new() { AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip, AllowDuplicateProperties = false };

    private readonly Lock settingsLock = new();
    private DateTime lastWriteTime = DateTime.MinValue;
    private JsonObject lastValid = [];

    public JsonObject Load()
    {
        lock (settingsLock)
        {
            DateTime writeTime = File.GetLastWriteTimeUtc(file);            // the year 1601 if there is no file
            if (writeTime != lastWriteTime) Reload();
            lastWriteTime = writeTime;
            return (JsonObject)lastValid.DeepClone();
        }
    }

    public bool IsModeAvailable(string modeKey) => Load()[modeKey]?.GetValueKind() != JsonValueKind.False;

    /// <summary>When a mode is closed, its rooms go on, but nobody opens another.</summary>
    public RoomRequest? Admit(RoomRequest request, string account, bool isNewRoom) =>
        !isNewRoom || IsModeAvailable(request.Lobby.Contains("COOP_", StringComparison.Ordinal) ? TourKey : VersusKey) ? request : null;

    private void Reload()
    {
        try
        {
            lastValid = File.Exists(file) ? JsonNode.Parse(File.ReadAllText(file), documentOptions: jsonOptions) as JsonObject
                ?? throw new JsonException("It is no object.") : [];
            foreach ((string region, JsonNode? address) in lastValid["regions"] as JsonObject ?? [])
                if (address?.ToString().StartsWith("http://", StringComparison.Ordinal) == true)
                    log.LogWarning("Only players who come here over http see the region {Region}: it has no https.", region);
        }
        catch (Exception e) when (e is JsonException or IOException or UnauthorizedAccessException)
        {
            string line = e is JsonException { LineNumber: { } lineIndex } ? $", line {lineIndex + 1}" : "";
            log.LogError("{File}{Line}: this can't be read, so the settings stay as they were. {Problem}", file, line, e.Message);
        }
    }
}
