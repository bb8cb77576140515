using System.Text.Json.Nodes;

namespace Strovia.Tests.server;

public class MatchMakingTests
{
    /// <summary>Somebody else on the same server.</summary>
    private sealed class Rival
    {
        public readonly List<string> Rooms = [];
        public readonly Channel Search;
        public int Uid;
        public bool IsIn;
        private readonly string token;

        public Rival()
        {
            JsonNode user = PlayedServer.Newcomer("Rival");
            Uid = int.Parse(user["id"]!.ToString());
            token = user["token"]!.ToString();
            ChannelSocket socket = HLAuth.NewSocket(new Dictionary<string, string> { ["token"] = token });
            socket.Connect();
            Search = Listen(socket, Rooms, () => IsIn = true);
        }

        /// <summary>Comes to his last match.</summary>
        public IRunner Come()
        {
            var runner = new Runner(() => new WebRoomLine(new WebLine($"ws://{HLServer.host}/rooms?token={token}&seat={Guid.NewGuid():N}")));
            RoomAnswer answer = runner.Start(new(Rooms[^1]));
            PlayedServer.Until(() => answer.IsOk);
            return runner;
        }
    }

    private static Channel Listen(ChannelSocket socket, List<string> rooms, Action joined)
    {
        Channel channel = socket.Channel("matchmaking:lobby");
        channel.On("match_found", found => rooms.Add(found!["room"]!.ToString()));
        channel.On("after_join", _ => joined());
        channel.Join();
        return channel;
    }

    private static void Say(Channel channel, string name, int reached = 0, int ping = 40, string game = "v1")
    {
        bool isHeard = false;
        channel.Push(name, reached == 0 ? new() { ["game"] = game } : new() { ["ownerID"] = reached, ["ping"] = ping }).On("ok", _ => isHeard = true);
        PlayedServer.Until(() => isHeard);
    }

    [Fact]
    public void OnlyThoseWhoSearchAndReachEachOtherPlay()
    {
        using PlayedServer server = new PlayedServer().SignedIn();
        server.Time.Stop();
        var rival = new Rival();
        List<string> rooms = [];
        bool isIn = false;
        Channel search = Listen(HLAuth.socket, rooms, () => isIn = true);
        PlayedServer.Until(() => isIn && rival.IsIn);

        Say(search, "start_search");
        Say(search, "addRoom", rival.Uid);                   // he doesn't search yet
        Say(search, "addRoom", int.Parse(HLAuth.uid()));
        Say(rival.Search, "start_search");
        Say(rival.Search, "leave_search");
        Say(search, "addRoom", rival.Uid);                   // he has given up
        Say(rival.Search, "start_search");
        Assert.Empty(rooms);

        Say(rival.Search, "addRoom", int.Parse(HLAuth.uid()));
        PlayedServer.Until(() => rooms.Count > 0 && rival.Rooms.Count > 0);
        Assert.Equal(rooms, rival.Rooms);
        Assert.Single(rooms);
    }

    /// <summary>The nearest play first, then those who have found no way to each other, and never two versions of the game.</summary>
    [Fact]
    public void TheBestWayComesFirstAndNobodyWaitsForEver()
    {
        using PlayedServer server = new PlayedServer().SignedIn();
        Rival[] rivals = [.. Enumerable.Range(0, 5).Select(_ => new Rival())];
        PlayedServer.Until(() => rivals.All(static r => r.IsIn));
        server.Time.Stop();
        server.Time.IsHeld = true;                          // all have spoken before anybody is brought together
        foreach (Rival r in rivals) Say(r.Search, "start_search", game: r == rivals[4] ? "v2" : "v1");
        Say(rivals[0].Search, "addRoom", rivals[1].Uid, 90);
        Say(rivals[0].Search, "addRoom", rivals[2].Uid, 20);
        server.Time.IsHeld = false;
        PlayedServer.Until(() => rivals[0].Rooms.Count > 0 && rivals[2].Rooms.Count > 0);
        Assert.Equal(rivals[0].Rooms, rivals[2].Rooms);
        Assert.Empty(rivals[1].Rooms);
        server.Time.Ahead += TimeSpan.FromSeconds(6);
        PlayedServer.Until(() => rivals[1].Rooms.Count > 0 && rivals[3].Rooms.Count > 0);
        Assert.Equal(rivals[1].Rooms, rivals[3].Rooms);
        Assert.Empty(rivals[4].Rooms);
    }

    /// <summary>Two are brought together, and one of them doesn't come: the next time others are found before him.</summary>
    [Fact]
    public void WhoDidntComeWaitsBehindOthers()
    {
        using PlayedServer server = new PlayedServer().SignedIn();
        Rival absent = new(), other = new();
        List<string> rooms = [];
        bool isIn = false;
        Channel search = Listen(HLAuth.socket, rooms, () => isIn = true);
        PlayedServer.Until(() => isIn && absent.IsIn && other.IsIn);
        server.Time.Stop();
        Say(search, "start_search");
        Say(absent.Search, "start_search");
        Say(search, "addRoom", absent.Uid, 5);
        PlayedServer.Until(() => rooms.Count == 1);
        IRunner runner = Strovia.Game.online.RoomService.Open(Strovia.Game.online.RoomService.Home);
        RoomAnswer answer = runner.Start(new(rooms[0]));
        PlayedServer.Until(() => answer.IsOk);

        foreach (Channel again in (Channel[])[search, absent.Search])
        {
            Say(again, "leave_search");
            Say(again, "start_search");
        }
        Say(search, "addRoom", absent.Uid, 5);
        server.Time.Ahead += TimeSpan.FromSeconds(6);
        Say(other.Search, "start_search");
        Say(search, "addRoom", other.Uid, 90);
        PlayedServer.Until(() => rooms.Count == 2 && other.Rooms.Count == 1);
        Assert.Equal(rooms[1], other.Rooms[0]);
        runner.ShutDown();
    }

    /// <summary>His rival didn't come. The next opponent who has come to his own match is for him, though somebody unknown seems to be nearer.</summary>
    [Fact]
    public void WhoWasLeftAloneIsTheFirstToGetASureOpponent()
    {
        using PlayedServer server = new PlayedServer().SignedIn();
        Rival[] rivals = [.. Enumerable.Range(0, 5).Select(static _ => new Rival())];
        (Rival alone, Rival absent, Rival sure, Rival partner, Rival unknown) = (rivals[0], rivals[1], rivals[2], rivals[3], rivals[4]);
        PlayedServer.Until(() => rivals.All(static r => r.IsIn));
        server.Time.Stop();
        foreach ((Rival a, Rival b) in ((Rival, Rival)[])[(alone, absent), (sure, partner)])
        {
            Say(a.Search, "start_search");
            Say(b.Search, "start_search");
            Say(a.Search, "addRoom", b.Uid);
            PlayedServer.Until(() => a.Rooms.Count == 1 && b.Rooms.Count == 1);
        }
        IRunner[] there = [.. ((Rival[])[alone, sure, partner]).Select(static r => r.Come())];
        server.Time.Ahead += TimeSpan.FromSeconds(30);      // one match has been played

        server.Time.IsHeld = true;
        foreach (Rival r in (Rival[])[alone, sure, unknown])
        {
            Say(r.Search, "leave_search");
            Say(r.Search, "start_search");
        }
        Say(sure.Search, "addRoom", unknown.Uid, 5);
        Say(alone.Search, "addRoom", unknown.Uid, 10);
        Say(alone.Search, "addRoom", sure.Uid, 90);
        server.Time.IsHeld = false;
        PlayedServer.Until(() => alone.Rooms.Count == 2 && sure.Rooms.Count == 2);
        Assert.Equal(alone.Rooms, [alone.Rooms[0], sure.Rooms[1]]);
        foreach (IRunner runner in there) runner.ShutDown();
    }
}
