using System.Net;
using System.Net.Sockets;
using Strovia.Engine;
using Strovia.Game.account;
using Strovia.Game.ui;
using Strovia.Server;

namespace Strovia.Desktop;

/// <summary>
/// The server of a player who has chosen no other: it runs inside the game, and nobody else can reach it. Requests may be sent before it
/// is ready; they are answered when it is.
/// </summary>
internal sealed class OwnServer(string folder) : IDisposable
{
    private static readonly TimeSpan mostPatience = TimeSpan.FromSeconds(3);
    private readonly Socket door = GameServer.Listen(IPAddress.Loopback, 0);
    private Task<GameServer?>? server;

    public string Address => $"http://{door.LocalEndPoint}";

    public void Start() => server = Task.Run(async () =>
    {
        try
        {
            try
            {
                return await GameServer.Start(folder, door);
            }
            catch (StoreProblem e) when (e.IsDamage)
            {
                Mend(e.Message);
                return await GameServer.Start(folder, door);
            }
        }
        catch (Exception e)
        {
            door.Dispose();
            World.Post(() =>
            {
                Services.Log.Error("The server inside the game can't start, so it is played without one: " + e.Message);
                HLServer.host = "";
            });
            return null;
        }
    });

    /// <summary>Nobody looks after this server, so it goes back to its last good copy by itself, or begins anew without one.</summary>
    private void Mend(string problem)
    {
        using var place = new ServerFolder(folder);
        string? copy = place.Restore();
        if (copy == null) place.PutAside(DateTime.UtcNow);
        World.Post(() =>
        {
            Services.Log.Error($"{problem} It lies in the folder \"aside\" now, "
                + $"and the game goes on {(copy == null ? "without it" : "from the copy " + copy)}.");
            uiPopup.ShowPopupOK(Kit.Say("ownServer/damaged"), Kit.Say("ownServer/mended"));
        });
    }

    /// <summary>Answers what is still being asked, such as the last record.</summary>
    public void Dispose()
    {
        if (server == null) door.Dispose();
        else Task.Run(async () =>
        {
            if (await server is { } running) await running.DisposeAsync();
        }).Wait(mostPatience);
    }
}
