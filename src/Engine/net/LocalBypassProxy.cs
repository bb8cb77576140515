using System.Net;
using System.Net.NetworkInformation;

namespace Strovia.Engine;

/// <summary>The system's proxy, but not for this computer and those in its network: most proxies can't reach them.</summary>
public sealed class LocalBypassProxy(IWebProxy systemProxy) : IWebProxy
{
    /// <summary>The same address belongs to another computer in each of these networks.</summary>
    public static readonly IPNetwork[] PrivateNetworks =
        [.. "10.0.0.0/8 172.16.0.0/12 192.168.0.0/16 169.254.0.0/16 100.64.0.0/10 fc00::/7 fe80::/10".Split(' ').Select(IPNetwork.Parse)];
    private static readonly string[] privateDomains = [".local", ".lan", ".internal", ".home.arpa"];

    public ICredentials? Credentials { get => systemProxy.Credentials; set => systemProxy.Credentials = value; }
    public Uri? GetProxy(Uri destination) => IsBypassed(destination) ? null : systemProxy.GetProxy(destination);
    public bool IsBypassed(Uri host) => systemProxy.IsBypassed(host) || host.IsLoopback
        || (IPAddress.TryParse(host.IdnHost, out IPAddress? address) ? IsLocal(address.IsIPv4MappedToIPv6 ? address.MapToIPv4() : address)
            : !host.IdnHost.Contains('.') || Array.Exists(privateDomains, host.IdnHost.EndsWith));

    /// <summary>Some schools have public addresses in their own network.</summary>
    private static bool IsLocal(IPAddress address) => Array.Exists(PrivateNetworks, network => network.Contains(address))
        || NetworkInterface.GetAllNetworkInterfaces().SelectMany(static card => card.GetIPProperties().UnicastAddresses)
            .Any(ownAddress => new IPNetwork(ownAddress.Address, ownAddress.PrefixLength).Contains(address));
}
