using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;

namespace Strovia.Desktop;

internal static class NetworkCards
{
    /// <summary>
    /// The address by which others on the same network reach this computer; null without a network. Many network interfaces are virtual: the
    /// right one is Ethernet or Wi-Fi and has a gateway.
    /// </summary>
    public static IPAddress? Address() => NetworkInterface.GetAllNetworkInterfaces()
        .Where(static card => card.OperationalStatus == OperationalStatus.Up && card.NetworkInterfaceType != NetworkInterfaceType.Loopback)
        .Select(static card => (IsReal: IsReal(card.NetworkInterfaceType), Found: card.GetIPProperties()))
        .SelectMany(static card => card.Found.UnicastAddresses.Select(own => (card.IsReal, HasRouter: HasRouter(card.Found), own.Address)))
        .Where(static own => own.Address.AddressFamily == AddressFamily.InterNetwork)
        .OrderBy(static own => IsMakeshift(own.Address)).ThenByDescending(static own => own.IsReal && own.HasRouter)
        .ThenByDescending(static own => own.IsReal).ThenByDescending(static own => own.HasRouter)
        .Select(static own => own.Address).FirstOrDefault();

    private static bool IsReal(NetworkInterfaceType type) => type is NetworkInterfaceType.Ethernet or NetworkInterfaceType.GigabitEthernet
        or NetworkInterfaceType.FastEthernetT or NetworkInterfaceType.FastEthernetFx or NetworkInterfaceType.Wireless80211;

    private static bool HasRouter(IPInterfaceProperties found) =>
        found.GatewayAddresses.Any(static router => router.Address.AddressFamily == AddressFamily.InterNetwork && !router.Address.Equals(IPAddress.Any));

    /// <summary>Link-local addresses, which an interface gives itself when nothing else does.</summary>
    private static bool IsMakeshift(IPAddress address) => address.GetAddressBytes() is [169, 254, ..];
}
