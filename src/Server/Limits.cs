using System.Net;
using System.Threading.RateLimiting;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.RateLimiting;

namespace Strovia.Server;

/// <summary>
/// How much one address and one account may ask. People don't come near it; a program that does waits, and nobody else notices. A proxy on
/// this computer tells whom it asks for; whoever plays on this computer itself may ask as he likes.
/// </summary>
internal sealed class Limits(bool isOpen) : IDisposable
{
    /// <summary>Others can reach the server, or can't any more.</summary>
    public bool IsOpen { get; set; } = isOpen;

    public const string Newcomers = "newcomers", Lines = "lines";
    /// <summary>What a request counts.</summary>
    public const int Reading = 1, Changing = 2, Record = 5;
    /// <summary>Open lines of one address: those of a school.</summary>
    private const int MostLines = 600;

    private readonly PartitionedRateLimiter<long> accounts = PartitionedRateLimiter.Create<long, long>(uid =>
        RateLimitPartition.GetTokenBucketLimiter(uid, _ => Bucket(200, 20, TimeSpan.FromSeconds(1))));

    /// <summary>Opening a line is work. Who looks for an opponent opens one after the other, to see how well he reaches each.</summary>
    private readonly PartitionedRateLimiter<string> newLines = PartitionedRateLimiter.Create<string, string>(account =>
        RateLimitPartition.GetTokenBucketLimiter(account, _ => Bucket(40, 5, TimeSpan.FromSeconds(1))));

    private static TokenBucketRateLimiterOptions Bucket(int most, int again, TimeSpan after) =>
        new() { TokenLimit = most, TokensPerPeriod = again, ReplenishmentPeriod = after, QueueLimit = 0 };

    public static void OfAddresses(RateLimiterOptions options)
    {
        options.RejectionStatusCode = StatusCodes.Status429TooManyRequests;
        options.GlobalLimiter = PartitionedRateLimiter.Create<HttpContext, string>(http => ByAddress(http, Bucket(1000, 200, TimeSpan.FromSeconds(1))));
        options.AddPolicy(Newcomers, http => ByAddress(http, Bucket(60, 1, TimeSpan.FromMinutes(1))));
        options.AddPolicy(Lines, static http => Home(http) is { Length: > 0 } home
            ? RateLimitPartition.GetConcurrencyLimiter(home, static _ => new() { PermitLimit = MostLines }) : RateLimitPartition.GetNoLimiter(""));
    }

    private static RateLimitPartition<string> ByAddress(HttpContext http, TokenBucketRateLimiterOptions bucket) =>
        Home(http) is { Length: > 0 } home ? RateLimitPartition.GetTokenBucketLimiter(home, _ => bucket) : RateLimitPartition.GetNoLimiter("");

    /// <summary>From where somebody asks; empty for this computer itself.</summary>
    public static string Home(HttpContext http) => Home(http.Connection.RemoteIpAddress ?? IPAddress.Loopback);

    /// <summary>A household has one address, or the first half of very many.</summary>
    public static string Home(IPAddress address)
    {
        if (IPAddress.IsLoopback(address)) return "";
        if (address.IsIPv4MappedToIPv6) address = address.MapToIPv4();
        byte[] bytes = address.GetAddressBytes();
        return Convert.ToHexString(bytes, 0, Math.Min(bytes.Length, 8));
    }

    /// <summary>Refuses a request of an account that asks too much.</summary>
    public void Count(long uid, int count)
    {
        if (!IsOpen) return;
        using RateLimitLease lease = accounts.AttemptAcquire(uid, count);
        if (!lease.IsAcquired) throw new BadHttpRequestException("The account asks too much.", StatusCodes.Status429TooManyRequests);
    }

    /// <summary>Whether an account may open another line now. Else it is told so.</summary>
    public bool MayConnect(string account, HttpContext http)
    {
        if (!IsOpen) return true;
        using RateLimitLease lease = newLines.AttemptAcquire(account);
        if (!lease.IsAcquired) http.Response.StatusCode = StatusCodes.Status429TooManyRequests;
        return lease.IsAcquired;
    }

    public void Dispose()
    {
        accounts.Dispose();
        newLines.Dispose();
    }
}
