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
        if (!known.ContainsKey(secret)) await Task.WhenAll(named.Select(address => Ask(address, secret)));
        return known.TryGetValue(secret, out string? owner) && named.Contains(owner);
    }

    private async Task Ask(string address, string secret)
    {
        try
        {
            using var asked = new FormUrlEncodedContent([new(Secret, secret)]);
            using HttpResponseMessage answer = await client.PostAsync($"{address}/api/{Question}", asked);
            if (await answer.Content.ReadAsStringAsync() == Answer.Ok().ToJsonString()) known[secret] = address;
        }
        catch (Exception e) when (e is HttpRequestException or OperationCanceledException or InvalidOperationException or FormatException
            or NotSupportedException) { }                           // it isn't there, or what the file names is no address
    }

    public void Dispose() => client.Dispose();
}
