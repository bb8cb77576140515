using System.Net.Sockets;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Routing;

namespace Strovia.Server;

/// <summary>
/// A second door, for the friends of whoever has this server inside his game. He goes on using his own, which no other computer reaches: so
/// nobody is taken for him, whatever he says of himself.
/// </summary>
public sealed partial class GameServer
{
    private static readonly TimeSpan farewell = TimeSpan.FromSeconds(.5);
    private readonly SemaphoreSlim doorkeeper = new(1);
    private WebApplication? friends;

    /// <summary>What the player calls himself in whose game this server is. His friends see with whom they are.</summary>
    public string Host { get; set; } = "";

    /// <summary>Who plays here, for a computer that no longer knows it.</summary>
    public Task<JsonArray> Players() => store.Change(Accounts.Players);

    /// <summary>Another password for one of them.</summary>
    public Task<string> Renew(long uid) => store.Change(db => Accounts.Renew(db, uid));

    /// <summary>Answers there as it does at the first door. No proxy stands before it, so nobody speaks for another.</summary>
    public Task LetFriendsIn(Socket listener) => Guarded(async () =>
    {
        await ShowOut();
        WebApplication door = Build(listener);
        Guard(door, isHost: false);
        foreach (EndpointDataSource answers in ((IEndpointRouteBuilder)app).DataSources) ((IEndpointRouteBuilder)door).DataSources.Add(answers);
        await door.StartAsync();
        friends = door;
    });

    /// <summary>Nobody gets in any more, and the lines of those who are inside end.</summary>
    public Task CloseToFriends() => Guarded(ShowOut);

    private async Task ShowOut()
    {
        if (friends is not { } door) return;
        friends = null;
        using var patience = new CancellationTokenSource(farewell);
        await door.StopAsync(patience.Token);
        await door.DisposeAsync();
    }

    /// <summary>One after the other, so that no door is forgotten.</summary>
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
