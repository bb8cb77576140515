using Strovia.Game.server;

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

    /// <summary>Who played without a server keeps everything in his first account.</summary>
    [Fact]
    public void AGuestTakesHisThingsAlong()
    {
        HLAuth.PlayAsGuest();
        FileBasedPrefs.SetString(HLAuth.uid(), "initDraft1", "Steve");
        Global.acctLv = 7;
        Global.saveRecord(false);
        PlayedServer.Until(() => HLAuth.state == HLAuth.STATE.READY);
        Assert.NotEqual("0", HLAuth.uid());
        Assert.Equal((7, "Steve"), (Global.acctLv, Assert.Single(Global.charList)));
    }
}
