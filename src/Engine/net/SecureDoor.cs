using System.Net;
using System.Net.Sockets;

namespace Strovia.Engine;

/// <summary>
/// Follows a redirect only from a server's http address to its own https address. Any other could lead requests, and the session token in them,
/// to a foreign server or into the player's home network.
/// </summary>
internal sealed class SecureDoor(HttpMessageHandler line) : DelegatingHandler(line)
{
    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage question, CancellationToken end)
    {
        HttpResponseMessage answer = await base.SendAsync(question, end).ConfigureAwait(false);
        if ((int)answer.StatusCode / 100 != 3 || question.RequestUri is not { Scheme: "http" or "ws" } asked
            || answer.Headers.Location is not { IsAbsoluteUri: true, Scheme: "https" } door
            || !await IsSame(asked.IdnHost, door.IdnHost, end).ConfigureAwait(false)) return answer;
        answer.Dispose();
        question.RequestUri = door;
        return await base.SendAsync(question, end).ConfigureAwait(false);
    }

    /// <summary>A server may be called by its IP address while the redirect has a host name, which must then resolve to that address.</summary>
    private static async Task<bool> IsSame(string asked, string door, CancellationToken end)
    {
        if (asked == door || !IPAddress.TryParse(asked, out IPAddress? number)) return asked == door;
        try
        {
            return (await Dns.GetHostAddressesAsync(door, end).ConfigureAwait(false)).Contains(number);
        }
        catch (SocketException)
        {
            return false;
        }
    }
}
