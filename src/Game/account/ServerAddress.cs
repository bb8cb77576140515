namespace Strovia.Game.account;

/// <summary>Which server this device plays on.</summary>
public static class ServerAddress
{
    private const string Last = "server";
    /// <summary>The server inside the game, whatever port it has got this time.</summary>
    private const string Own = "own";

    /// <summary>The server runs on this computer.</summary>
    public static bool IsHere { get; private set; }

    /// <summary>The server lives inside this game, and knows nobody but its player.</summary>
    public static bool IsOwn { get; private set; }

    /// <summary>
    /// Chooses a server by its address, such as "https://play.example.org"; without http or https nothing changes. The game calls this
    /// before it begins.
    /// </summary>
    public static bool Use(string address, bool isOwn = false)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out Uri? uri)) return false;
        if (uri.Scheme is not ("http" or "https") || uri.Host == "") return false;
        bool isSafe = uri.Scheme == "https";
        (HLServer.protocol, HLServer.wsprotocol) = (uri.Scheme, isSafe ? "wss" : "ws");
        HLServer.host = uri.Authority;
        (IsHere, IsOwn) = (uri.IsLoopback, isOwn);
        string name = isOwn ? Own : uri.Authority.ToLowerInvariant(), before = Services.Prefs.Text(Last, Own);
        if (name != before) HLAuth.ChangeServer(before, name);
        Services.Prefs.Set(Last, name);
        return true;
    }
}
