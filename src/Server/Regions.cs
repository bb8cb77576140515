using System.Collections.Concurrent;

namespace Strovia.Server;

/// <summary>Verifies reports of regional servers: each sends a secret, and the servers named in settings.json are asked whose it is.</summary>
internal sealed class Regions(Settings settings) : IDisposable
{
    public const string Question = "is_your_secret", Secret = "secret";

    private readonly HttpClient client = new() { Timeout = TimeSpan.FromSeconds(5) };
    /// <summary>Addresses by secret. A server has a new secret after each start.</summary>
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

    /// <summary>Sends a GET request to another server, or a POST request with form fields.</summary>
    /// <param name="session">Session token of the player whom it is about.</param>
    /// <returns>Null if there is no valid answer, or settings.json names no valid address.</returns>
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
