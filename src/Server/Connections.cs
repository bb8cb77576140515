using System.Net;
using Microsoft.AspNetCore.Connections;

namespace Strovia.Server;

/// <summary>
/// Everybody who has come to the door, also those who say nothing there. One address may have many, for a school; a proxy on this computer
/// may have as many as there are.
/// </summary>
internal sealed class Connections
{
    private const int Most = 5000, MostOfAddress = 1000;

    private readonly Dictionary<string, int> open = [];
    private int all;

    public async Task Serve(ConnectionContext connection, ConnectionDelegate serve)
    {
        string home = (connection.RemoteEndPoint as IPEndPoint)?.Address is { } address ? Limits.Home(address) : "";
        if (!Enter(home))
        {
            connection.Abort();
            return;
        }
        try
        {
            await serve(connection);
        }
        finally { Leave(home); }
    }

    private bool Enter(string home)
    {
        lock (open)
        {
            int own = open.GetValueOrDefault(home);
            if (all >= Most || (home != "" && own >= MostOfAddress)) return false;
            open[home] = own + 1;
            all++;
            return true;
        }
    }

    private void Leave(string home)
    {
        lock (open)
        {
            all--;
            if (--open[home] == 0) open.Remove(home);
        }
    }
}
