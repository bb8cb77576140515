namespace Strovia.Engine;

/// <summary>
/// A server may send a question on to its own secure door, and nowhere else: a foreign one could lead it into the player's home network, with all
/// that it says.
/// </summary>
internal sealed class SecureDoor(HttpMessageHandler line) : DelegatingHandler(line)
{
    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage question, CancellationToken end)
    {
        HttpResponseMessage answer = await base.SendAsync(question, end).ConfigureAwait(false);
        if ((int)answer.StatusCode / 100 != 3 || question.RequestUri is not { Scheme: "http" or "ws" } asked
            || answer.Headers.Location is not { IsAbsoluteUri: true, Scheme: "https" } door || door.IdnHost != asked.IdnHost) return answer;
        answer.Dispose();
        question.RequestUri = door;
        return await base.SendAsync(question, end).ConfigureAwait(false);
    }
}
