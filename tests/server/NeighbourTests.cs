using System.Net;
using System.Text.Json.Nodes;
using Microsoft.AspNetCore.Http;
using Strovia.Server;

namespace Strovia.Tests.server;

/// <summary>What somebody loses because of the people beside him, or because of the server's own clock.</summary>
public class NeighbourTests
{
    private static async Task<string> Ask(HttpClient client, string call, string address)
    {
        using var asked = new HttpRequestMessage(HttpMethod.Get, HLServer.Address(call));
        asked.Headers.Add("X-Forwarded-For", address);
        using HttpResponseMessage answer = await client.SendAsync(asked);
        return answer.IsSuccessStatusCode ? await answer.Content.ReadAsStringAsync() : $"{(int)answer.StatusCode}";
    }

    /// <summary>All new accounts of a school are made; who has one may still begin anew with it.</summary>
    [Fact]
    public async Task WhoHasAnAccountMayWipeItWhateverHisNeighboursDo()
    {
        using PlayedServer world = new PlayedServer(isOpen: true).SignedIn();
        using var client = new HttpClient();
        JsonNode user = JsonNode.Parse(await Ask(client, "autoregistrations?name=Anna", "192.0.2.1"))!["user"];
        for (int i = 0; i < 60; i++) await Ask(client, "autoregistrations?name=Neighbour", "192.0.2.1");
        string password = Uri.EscapeDataString(EncDec.Encrypt((string)user["password"])!);
        Assert.StartsWith("{", await Ask(client, $"wipe?uid={user["id"]}&password={password}", "192.0.2.1"));
    }

    /// <summary>Somebody without an account sends long letters that make no sense, many at a time.</summary>
    [Fact]
    public async Task NobodyWaitsForTheNonsenseOfHisNeighbour()
    {
        using PlayedServer world = new PlayedServer(isOpen: true).SignedIn();
        using var client = new HttpClient();
        string nonsense = new('x', 290_000);
        Task<HttpResponseMessage>[] letters = [.. Enumerable.Range(0, 20).Select(_ => client.SendAsync(new(HttpMethod.Post, HLServer.Address("prove"))
        {
            Headers = { { "X-Forwarded-For", "192.0.2.1" } }, Content = new FormUrlEncodedContent([new("question", nonsense)]),
        }))];
        await Task.WhenAny(letters);
        Assert.StartsWith("{", await Ask(client, "autoregistrations?name=Anna", "192.0.2.1").WaitAsync(TimeSpan.FromSeconds(10)));
    }

    /// <summary>Somebody takes all accounts that an address gets, and goes on asking over ever new lines. Whoever comes then gets his first one all the same.</summary>
    [Fact]
    public async Task WhoeverComesLateGetsAnAccountToo()
    {
        using PlayedServer world = new PlayedServer(isOpen: true).SignedIn();
        using var client = new HttpClient();
        using var end = new CancellationTokenSource();
        Task[] greedy = [.. Enumerable.Range(0, 2).Select(async _ =>
        {
            while (!end.IsCancellationRequested)
            {
                using var line = new HttpClient();
                await Ask(line, "autoregistrations?name=Greedy", "192.0.2.1");
            }
        })];
        PlayedServer.Until(() => world.Ask("SELECT COUNT(*) FROM account WHERE name LIKE 'Greedy%'") >= 60);
        for (int i = 0; i < 5; i++) await Ask(client, "datetime", "192.0.2.1");
        string answer = "";
        for (int i = 0; i < 8 && !answer.StartsWith('{'); i++) answer = await Ask(client, "autoregistrations?name=Anna", "192.0.2.1");
        await end.CancelAsync();
        Assert.StartsWith("{", answer);
        await Task.WhenAll(greedy);
    }

    /// <summary>Many homes have a computer with the same number. Only who is in such a network means this one.</summary>
    [Theory]
    [InlineData("192.168.1.20", "::ffff:192.168.1.7", true)]
    [InlineData("192.168.1.20", "203.0.113.5", false)]
    [InlineData("192.168.1.20", "10.0.0.5", false)]
    [InlineData("203.0.113.9", "198.51.100.7", true)]
    [InlineData("127.0.0.1", "127.0.0.1", true)]
    public async Task AServerIsKnownByItsNumberOnlyAtHome(string own, string asking, bool isKnown)
    {
        var http = new DefaultHttpContext { Connection = { LocalIpAddress = IPAddress.Parse(own), LocalPort = 8477, RemoteIpAddress = IPAddress.Parse(asking) } };
        using var guest = new Guest(null, http);
        Assert.Equal(isKnown, (await Call.Read(http))!.CameTo(new($"http://{own}:8477")));
    }

    /// <summary>Thousands of accounts may be made that nobody needs, also before a server that is opened once a month. Whoever has saved a game finds it again, and so does one who has only bought a fighter.</summary>
    [Fact]
    public void OnlyEmptyAccountsAreForgotten()
    {
        using PlayedServer world = new PlayedServer(isOpen: true).SignedIn();
        PlayedServer.Sync();
        PlayedServer.Newcomer("Nobody");
        world.Write($"INSERT INTO fighter (uid, name) VALUES ({PlayedServer.Newcomer("Buyer")["id"]}, 'Steve')");
        world.Time.Ahead += TimeSpan.FromDays(30);
        PlayedServer.Until(() => world.Ask("SELECT COUNT(*) FROM account WHERE name = 'Nobody'") == 0);
        Assert.Equal(2, world.Ask("SELECT COUNT(*) FROM account"));
    }

    /// <summary>A server begins with the clock of long ago, until it hears the right time. Whoever has played for a year is no cheat because of that.</summary>
    [Fact]
    public void NobodyIsACheatBecauseTheClockIsWrong()
    {
        using PlayedServer world = new PlayedServer(isOpen: true).SignedIn();
        world.Time.Ahead += TimeSpan.FromDays(400);
        FileBasedPrefs.SetIntMax(HLAuth.uid(), "coinsAdded", 1_500_000);
        PlayedServer.Sync();
        Assert.False(Global.isHacker);
        world.Time.SetBack += TimeSpan.FromDays(500);
        PlayedServer.Sync();
        world.Time.SetBack = default;
        Global.isHacker = false;                             // as after the next start of the game
        PlayedServer.Sync();
        Assert.False(Global.isHacker);
    }
}
