using System.Net.Sockets;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Routing;

namespace Strovia.Server;

/// <summary>A second port for the host's friends. The first one only listens on this computer, so nobody else can pose as the host.</summary>
public sealed partial class GameServer
{
    private static readonly TimeSpan farewell = TimeSpan.FromSeconds(.5);
    private readonly SemaphoreSlim doorkeeper = new(1);
    private WebApplication? friends;

    /// <summary>Name of the player in whose game this server runs, for visiting friends.</summary>
    public string Host { get; set; } = "";

    public Task<JsonArray> Players() => store.Change(Accounts.Players);

    public Task<string> Renew(long uid) => store.Change(db => Accounts.Renew(db, uid));

    /// <summary>Opens the second port with the same routes. No proxy stands before it, so X-Forwarded-For isn't trusted.</summary>
    public Task LetFriendsIn(Socket listener) => Guarded(async () =>
    {
        await ShowOut();
        WebApplication door = Build(listener);
        Guard(door, isHost: false);
        foreach (EndpointDataSource answers in ((IEndpointRouteBuilder)app).DataSources) ((IEndpointRouteBuilder)door).DataSources.Add(answers);
        await door.StartAsync();
        friends = door;
    });

    /// <summary>Closes the second port and all connections through it.</summary>
    public Task CloseToFriends() => Guarded(ShowOut);

    private async Task ShowOut()
    {
        if (friends is not { } door) return;
        friends = null;
        using var patience = new CancellationTokenSource(farewell);
        await door.StopAsync(patience.Token);
        await door.DisposeAsync();
    }

    /// <summary>Runs one at a time (mutex): otherwise a port could stay open.</summary>
    private async Task Guarded(Func<Task> work)
    {
        await doorkeeper.WaitAsync();
        try
        {
            await work();
        }
        finally { doorkeeper.Release(); }
    }
}
