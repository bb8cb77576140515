using System.Collections.Concurrent;

namespace Strovia.Server;

/// <summary>
/// The servers of other regions that settings.json names. Whoever says that somebody is in their rooms, or has left, sends a secret; and they are
/// asked whose it is, where players find them. So nobody has to write the same secret into two files.
/// </summary>
internal sealed class Regions(Settings settings) : IDisposable
{
    public const string Question = "is_your_secret", Secret = "secret";

    private readonly HttpClient client = new() { Timeout = TimeSpan.FromSeconds(5) };
    /// <summary>Their addresses, by secret. Each has a new one when it starts anew.</summary>
    private readonly ConcurrentDictionary<string, string> known = new();

    public async Task<bool> Know(string secret)
    {
        string[] named = [.. (settings.Now()["regions"] as JsonObject ?? []).Select(static region => $"{region.Value}".TrimEnd('/'))];
        if (!known.ContainsKey(secret)) await Task.WhenAll(named.Select(async address =>
        {
            if ($"{(await Ask(client, $"{address}/api/{Question}", "", [new(Secret, secret)]))?["state"]}" == "ok") known[secret] = address;
        }));
        return known.TryGetValue(secret, out string? owner) && named.Contains(owner);
    }

    /// <summary>Asks another server, or tells it something.</summary>
    /// <param name="session">Of the player whom it is about.</param>
    /// <returns>Null when it isn't there, doesn't want to answer, or is no server of this game, and also when what the file names is no address.</returns>
    public static async Task<JsonObject?> Ask(HttpClient client, string call, string session, KeyValuePair<string, string?>[]? said = null)
    {
        try
        {
            using var question = new HttpRequestMessage(said == null ? HttpMethod.Get : HttpMethod.Post, call);
            question.Headers.Authorization = new("Bearer", session);
            if (said != null) question.Content = new FormUrlEncodedContent(said);
            using HttpResponseMessage answer = await client.SendAsync(question);
            return answer.IsSuccessStatusCode ? StrictJson.Read(await answer.Content.ReadAsStringAsync()) as JsonObject : null;
        }
        catch (Exception e) when (e is HttpRequestException or OperationCanceledException or InvalidOperationException or FormatException
            or NotSupportedException or JsonException)
        {
            return null;
        }
    }

    public void Dispose() => client.Dispose();
}
