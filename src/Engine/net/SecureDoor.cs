using System.Net;
using System.Net.Sockets;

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
            || answer.Headers.Location is not { IsAbsoluteUri: true, Scheme: "https" } door
            || !await IsSame(asked.IdnHost, door.IdnHost, end).ConfigureAwait(false)) return answer;
        answer.Dispose();
        question.RequestUri = door;
        return await base.SendAsync(question, end).ConfigureAwait(false);
    }

    /// <summary>Friends are asked by their number once their name has been looked up, and the secure door has the name.</summary>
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
