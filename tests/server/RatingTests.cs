using System.Text.Json.Nodes;

namespace Strovia.Tests.server;

public sealed class RatingTests : IDisposable
{
    private readonly PlayedServer world = new PlayedServer().SignedIn();
    private readonly HttpClient client = new();
    private static readonly string[] mine = ["Steve", "Joe", "Paul"], theirs = ["Vudad", "Flint", "Steve"];

    public void Dispose()
    {
        client.Dispose();
        world.Dispose();
    }

    private JsonNode Ask(string call, object body = null)
    {
        string address = HLServer.Address(call);
        HttpResponseMessage answer = body == null ? client.GetAsync(address).Result
            : client.PostAsync(address, new StringContent(System.Text.Json.JsonSerializer.Serialize(body), null, "application/json")).Result;
        return JsonNode.Parse(answer.Content.ReadAsStringAsync().Result);
    }

    private (int Uid, string Token) Rival()
    {
        JsonNode user = Ask("autoregistrations?name=Rival&game_id=22")["user"]!;
        return (int.Parse((string)user["id"]!), (string)user["token"]!);
    }

    private static void Wait(Task<bool> call, bool wanted)
    {
        PlayedServer.Until(() => call.IsCompleted);
        Assert.Equal(wanted, call.Result);
    }

    private JsonNode Own => Ask("my_profile?token=" + HLAuth.token());

    /// <summary>Both say the same, and both are rated once, however often the game reports it.</summary>
    [Fact]
    public void AMatchCountsWhenBothPlayersAgree()
    {
        var (rival, token) = Rival();
        string id = Guid.NewGuid().ToString();
        int me = int.Parse(HLAuth.uid());
        Wait(HLServer.instance.StartMatch(id), true);
        Assert.Equal("ng", (string)Ask("submit_match_result?token=" + token, new { match_id = id, winner_id = rival, loser_id = me })["state"]);
        Ask($"start_match?token={token}&match_id={id}", new { });
        HLServer.instance.SubmitCharElo(id, true, rival, mine, theirs);
        HLServer.instance.SubmitCharElo(id, true, rival, mine, theirs);
        Thread.Sleep(200);
        Assert.Equal(0, (int)Own["wins"]);
        var result = new { match_id = id, winner_id = me, loser_id = rival, winner_chars = mine, loser_chars = theirs };
        for (int i = 0; i < 2; i++) Assert.Equal("ok", (string)Ask("submit_char_elo?token=" + token, result)["state"]);
        PlayedServer.Until(() => (int)Own["wins"] > 0);
        Assert.Equal((1, 1216, "1", "Joe"), ((int)Own["wins"], (int)Own["current_elo"], (string)Own["world_rank"], (string)Own["top_fighter"]));
        JsonNode match = Ask("match_history?scope=world&page=1&token=" + token)["matches"]!.AsArray().Single();
        Assert.Equal((me, "Rival", -16, "Vudad Flint Steve"), ((int)match["winner_id"], (string)match["loser_name"], (int)match["loser_elo_change"],
            string.Join(' ', match["loser_char_data"]!.AsObject().Select(f => f.Key))));
        JsonNode best = Ask("char_leaderboard?page=1&char_id=Steve&token=" + token)["rankings"];
        Assert.Equal([me, rival], best.AsArray().Select(r => (int)r["user_id"]));
    }

    /// <summary>A loser who reports first ends the match at once: the winner's fighters must be known by then.</summary>
    [Fact]
    public void AMatchShowsBothTeamsWhoeverReportsFirst()
    {
        var (winner, winnerToken) = Rival();
        var (loser, loserToken) = Rival();
        Play(winner, winnerToken, loser, loserToken);
        JsonNode match = Ask("match_history?page=1&token=" + loserToken)["matches"]!.AsArray().Single();
        Assert.Equal((string.Join(' ', mine), string.Join(' ', theirs)), (Names(match["winner_char_data"]), Names(match["loser_char_data"])));
    }

    private static string Names(JsonNode team) => string.Join(' ', team.AsObject().Select(f => f.Key));

    private void Play(int winner, string winnerToken, int loser, string loserToken)
    {
        string id = Guid.NewGuid().ToString();
        foreach (string token in (string[])[winnerToken, loserToken]) Ask($"start_match?token={token}&match_id={id}", new { });
        Ask("submit_char_elo?token=" + loserToken, new { match_id = id, winner_id = winner, loser_id = loser, winner_chars = mine, loser_chars = theirs });
    }

    /// <summary>Page by page, as the game asks for them, everybody is met.</summary>
    [Theory]
    [InlineData(0, 1)]
    [InlineData(4, 1)]
    [InlineData(20, 1)]
    [InlineData(-1, 11)]                                        // a player without a match goes on after the ten best
    public void TheRankingHasNoGaps(int ownPlace, int first)
    {
        const int Players = 22, Window = 8;
        Assert.Empty(Ask("pvp_leaderboard?page=1&token=" + HLAuth.token())["rankings"]!.AsArray());
        var players = Enumerable.Range(0, Players).Select(_ => Rival()).ToArray();
        for (int i = 0; i < Players; i += 2) Play(players[i].Uid, players[i].Token, players[i + 1].Uid, players[i + 1].Token);
        JsonArray best = Ask("pvp_leaderboard?page=1&token=" + HLAuth.token())["rankings"]!.AsArray();
        Assert.Equal(Enumerable.Range(1, 10), best.Select(r => (int)r["rank"]));

        string[] ranked = [.. players.Where((_, i) => i % 2 == 0).OrderBy(p =>
            p.Uid).Concat(players.Where((_, i) => i % 2 == 1).OrderBy(p => p.Uid)).Select(p => p.Token)];
        string who = ownPlace < 0 ? HLAuth.token() : ranked[ownPlace];
        int begin = ownPlace < 0 ? 13 : 0;
        HashSet<int> met = [];
        JsonNode window = Ask($"pvp_leaderboard?nearby_offset={begin}&token={who}");
        if (ownPlace >= 0) Assert.Contains(ownPlace + 1, window["nearby"]!.AsArray().Select(r => (int)r["rank"]));
        for (int page = 0; page < (int)window["nearby_total_pages"]; page++) Meet(page);
        for (int page = -1; ownPlace >= 0 && page > -4; page--) Meet(page);
        Assert.Equal(Enumerable.Range(first, Players + 1 - first), met.Order());

        void Meet(int page)
        {
            foreach (JsonNode r in Ask($"pvp_leaderboard?nearby_offset={begin + page * Window}&token={who}")["nearby"]!.AsArray()) met.Add((int)r["rank"]);
        }
    }

    /// <summary>Whoever claims a win alone has to wait, however long the fight was; a contradiction counts for nobody.</summary>
    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0)]
    public void AClaimStandsUntilTheOtherObjects(bool objects, int wins)
    {
        var (rival, token) = Rival();
        string id = Guid.NewGuid().ToString();
        int me = int.Parse(HLAuth.uid());
        Wait(HLServer.instance.StartMatch(id), true);
        Ask($"start_match?token={token}&match_id={id}", new { });
        world.Time.Ahead = TimeSpan.FromMinutes(5);
        HLServer.instance.SubmitCharElo(id, true, rival + 1, mine, theirs);     // the number that the rival has announced is a lie
        Thread.Sleep(200);
        if (objects) Ask("submit_match_result?token=" + token, new { match_id = id, winner_id = rival, loser_id = me });
        Assert.Equal(0, (int)Own["wins"]);
        world.Time.Ahead = TimeSpan.FromMinutes(7);
        if (!objects)                                           // he still fights
        {
            Ask($"start_match?token={token}&match_id={id}", new { });
            Assert.Equal(0, (int)Own["wins"]);
            world.Time.Ahead = TimeSpan.FromMinutes(9);
        }
        if (wins > 0) PlayedServer.Until(() => (int)Own["wins"] > 0);
        Assert.Equal(wins, (int)Own["wins"]);
    }

    [Fact]
    public void APrizeADayThroughTheWeek()
    {
        int gems = Global.gems;
        for (int day = 1; day <= 8; day++)
        {
            uiDaily.Read(Ask("dailyprize2?token=" + HLAuth.token()));
            Assert.Equal((false, (day - 1) % 7 + 1), (uiDaily.hasClaimed, uiDaily._Day));
            JsonNode claim = Ask("dailyprize/claim2?token=" + HLAuth.token(), new { });
            gems += uiDaily.dailyGems;
            Assert.Equal((gems, uiDaily.dailyGems), ((int)claim["wallet"]["gems"], (int)claim["gems"]));
            Assert.Equal("ng", (string)Ask("dailyprize/claim2?token=" + HLAuth.token(), new { })["state"]);
            uiDaily.Read(Ask("dailyprize2?token=" + HLAuth.token()));
            Assert.Equal((true, (day - 1) % 7 + 1), (uiDaily.hasClaimed, uiDaily._Day));
            world.Time.Ahead += TimeSpan.FromDays(1);
        }
    }
}
