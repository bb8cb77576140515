using Strovia.Game.online;

namespace Strovia.Tests.server;

public sealed class SigningInTests : IDisposable
{
    private readonly PlayedServer world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void ANewDeviceGetsAnAccountWhosePasswordIsNotInTheOpen()
    {
        PlayedServer.Until(() => HLAuth.state == HLAuth.STATE.READY);
        Assert.NotEqual("", HLAuth.uid());
        Assert.Equal(("Guest", 1), (HLAuth.getPlayerName(HLAuth.uid()), HLAuth.getProfileCount()));
        string password = HLAuth.password(), token = HLAuth.token();
        Assert.True(password.Length > 20 && token.Length > 20);
        foreach (string key in (string[])[HLAuth.KEY_PW, HLAuth.KEY_TOKEN, HLAuth.KEY_PROFILES])
            Assert.DoesNotContain(password, Services.Prefs.Text(key));
        world.Close();
        byte[] database = File.ReadAllBytes(Path.Combine(world.Folder, "server.db"));
        Assert.True(database.AsSpan().IndexOf(System.Text.Encoding.UTF8.GetBytes(password)) < 0, "the server keeps only a hash");
        world.Open();
    }

    [Fact]
    public void TwoNewFriendsAreNotCalledAlike()
    {
        world.SignedIn();
        world.ForgetDevice();
        world.SignedIn();
        Assert.Matches("^Guest [0-9]{4}$", Global.playerName);
        Assert.Equal(Global.playerName, HLAuth.getPlayerName(HLAuth.uid()));
    }

    /// <summary>A session that the server no longer knows is replaced, whether the line or a request finds out.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ARefusedSessionIsSignedInAnew(bool byLine)
    {
        world.SignedIn();
        HLAuth.setAccountLogin(HLAuth.uid(), HLAuth.password(), "outdated");
        if (byLine) HLAuth.setState(HLAuth.STATE.SOCKET_TOKEN_CONNECT);
        else Assert.False(PlayedServer.Do(HLServer.refreshWallet));
        PlayedServer.Until(() => HLAuth.state == HLAuth.STATE.READY && HLAuth.token() != "outdated");
        Assert.True(PlayedServer.Do(HLServer.refreshWallet));
    }

    /// <summary>
    /// The server says where the player comes from, and a table which addresses are in China. Without rooms there, or without the table, he plays at
    /// home.
    /// </summary>
    [Theory]
    [InlineData("127.0.0.0,127.0.0.9", "cn", "cn")]
    [InlineData("127.0.0.0,127.0.0.9", "eu", RoomService.Home)]
    [InlineData("", "cn", RoomService.Home)]
    public void OpponentsAreLookedForWhereThePlayerIs(string line, string region, string place)
    {
        string table = ContentFiles.Full("tables/china-ip-range.csv");
        File.WriteAllText(Path.Combine(world.Folder, "settings.json"), $$"""{ "regions": { "{{region}}": "http://example.com:1" } }""");
        if (line != "") File.WriteAllText(table, "first,last\n" + line);
        try
        {
            HLServer.isChina = line == "";
            HLServer.HLStartCoroutine(HLServer.getRemoteSettings());
            HLServer.HLStartCoroutine(HLServer.ConfigServerRegion());
            PlayedServer.Until(() => HLServer.isChina == (line != "") && HLServer.remoteSettingsData?["data"]?["regions"] != null);
            Assert.Equal(place, RoomService.ForMatches);
        }
        finally
        {
            HLServer.isChina = false;
            File.Delete(table);
        }
    }

    [Fact]
    public void ALostLineIsTakenUpAgain()
    {
        world.SignedIn();
        ChannelSocket line = HLAuth.socket;
        world.Close();
        PlayedServer.Until(() => HLAuth.state == HLAuth.STATE.SOCKET_DISCONNECTED);
        world.Open();
        PlayedServer.Until(() => HLAuth.state == HLAuth.STATE.READY);
        Assert.Same(line, HLAuth.socket);
    }

    /// <summary>Whatever stands before a server answers for it until it has started.</summary>
    private sealed class StartingServer(IHttp http) : IHttp
    {
        private int refusals = 3;

        public HttpAnswer Send(HttpCall call)
        {
            if (refusals-- <= 0) return http.Send(call);
            var answer = new HttpAnswer();
            answer.Complete(502, "Bad gateway", "");
            return answer;
        }
    }

    /// <summary>Nobody has to know what an account is when his server moves, even if he mistypes the address first or comes too early.</summary>
    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(false, true)]
    public void AServerThatHasMovedKnowsItsPlayers(bool isMistyped, bool isEarly)
    {
        world.SignedIn();
        string uid = HLAuth.uid();
        Assert.True(PlayedServer.Do((ok, fail) => HLServer.buyTokens("5", ok, fail)));
        int gems = Global.gems;
        if (isMistyped) ServerAddress.Use("http://mistyped.example");
        if (isEarly) Services.Http = new StartingServer(Services.Http);
        world.Move();
        PlayedServer.Until(() => HLAuth.state == HLAuth.STATE.READY);
        Assert.True(PlayedServer.Do(HLServer.refreshWallet));
        Assert.Equal((uid, gems, 1), (HLAuth.uid(), Global.gems, HLAuth.getProfileCount()));
    }

    /// <summary>The server was restored from a copy that is older than the account.</summary>
    [Fact]
    public void AForgottenPlayerBeginsAnewWithWhatHeHas()
    {
        world.SignedIn();
        string uid = HLAuth.uid();
        Global.acctLv = 7;
        Global.addCoin(400);
        Global.deductCoin(150);
        int coins = Global.coins;
        Global.saveRecord(false);
        world.Write("DELETE FROM account");
        Assert.False(PlayedServer.Do(HLServer.refreshWallet));
        PlayedServer.Until(() => HLAuth.state == HLAuth.STATE.READY);
        Assert.True(PlayedServer.Do(HLServer.refreshWallet));
        Assert.NotEqual(uid, HLAuth.uid());
        Assert.Equal((7, coins), (Global.acctLv, Global.coins));
    }

    /// <summary>Who played without a server keeps everything in his first account.</summary>
    [Fact]
    public void AGuestTakesHisThingsAlong()
    {
        HLAuth.PlayAsGuest();
        FileBasedPrefs.SetString(HLAuth.uid(), "initDraft1", "Steve");
        (Global.acctLv, Global.My.run.stageID) = (7, 4);
        Global.saveRecord(false);
        PlayedServer.Until(() => HLAuth.state == HLAuth.STATE.READY);
        Assert.NotEqual("0", HLAuth.uid());
        Assert.Equal((7, 4, "Steve"), (Global.acctLv, Global.My.run.stageID, Assert.Single(Global.charList)));
    }
}
