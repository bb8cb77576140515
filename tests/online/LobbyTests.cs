using System.Text.Json.Nodes;
using Strovia.Game.match;
using Strovia.Game.online;
using Strovia.Game.ui;
using Strovia.Tests.ui;

namespace Strovia.Tests.online;

public sealed class LobbyTests : IDisposable
{
    private readonly LocalRooms service = new();
    private readonly FakeInput input = new();

    public LobbyTests()
    {
        Services.Rooms = service.NewRunner;
        Node main = World.Add(new Node("Main"));
        main.Add<Common>();
        main.Add<FusionMenu>();
        (Global.isPVP, Global.isCoop, Global.hasPVP, Global.rootRoom) = (true, false, true, null);
    }

    public void Dispose() => World.Reset();

    /// <summary>A room whose host never says a word.</summary>
    private IRunner Open(string name, string code = "")
    {
        IRunner host = service.NewRunner();
        host.Start(new(name) { Lobby = "v30PVP", Code = code, Properties = new JsonObject { ["gameMode"] = 0, ["pw"] = code == "" ? "" : "locked" } });
        return host;
    }

    private void Press(string room) => input.Click(uiLobbyFusion.Instance.node.Find("iPhoneXScaling/ScrollView/Viewport/Content/btnJoinRoom " + room));

    [Fact]
    public void ARoomThatDoesNotAnswerIsLeftForAnother()
    {
        IRunner silent = Open("1_silent"), other = Open("2_other");
        World.Instantiate("uiLobbyPVPFusion");
        FakeInput.Frames(10);
        Press("1_silent");
        FakeInput.Frames(10);
        Assert.Equal(2, silent.ActivePlayers.Count);
        FakeInput.Frames(3100);
        Assert.Single(silent.ActivePlayers);
        input.Click(uiPopup.root.Find("uiPopupOK/panel/btnOK"));
        FakeInput.Frames(20);
        Press("2_other");
        FakeInput.Frames(10);
        Assert.Equal(2, other.ActivePlayers.Count);
    }
}
