using System.Collections;

namespace Strovia.Game.online;

/// <summary>The line to the rooms of a region, and the choice of another.</summary>
public sealed partial class uiLobbyFusion
{
    private const double MeasureSeconds = 2, AgainSeconds = 1;

    public static ref string _region => ref Global.Device.region;
    public static ref int _lobbyPing => ref Global.Room.lobbyPing;

    /// <summary>Regions that answer, the nearest first.</summary>
    private List<(string Code, int Ping)> regions = [];

    /// <summary>Where a room of the chosen mode is listed. Players whom the server has flagged meet only each other.</summary>
    private static string RoomList => LobbyName(Global.isCoop ? "COOP" : "PVP");

    /// <summary>A lobby of this version; players whom the server has flagged have their own.</summary>
    public static string LobbyName(string name) => $"{CUSTOM_LOBBY_NAME}{name}_{Edition.Word}{(Global.isHacker ? "_flagged" : "")}";

    /// <summary>Leaves the room and the service.</summary>
    public static void Disconnect()
    {
        if (Exists(FusionMenu.Instance)) DestroyNow(FusionMenu.Instance.fusionNetworkRunnerObj);
    }

    private IEnumerator Connect()
    {
        Global.Match = Global.Match.Next();                  // a room may have told of a match that never came
        setStatus(Kit.Say("uiLobbyFusion/connecting"));
        showLoading();
        while (true)
        {
            yield return FusionMenu.getInstance().InitNetwork();
            RoomAnswer answer = HLFusionNetwork.Line.JoinLobby(RoomList);
            yield return answer;
            if (answer.IsOk) break;
            if (answer.Reason == RoomAnswer.Ended) yield break;
            Services.Log.Error("Failed to Start: " + answer.Reason);
            if (_region == RoomService.Home)
            {
                setStatus(Kit.Say("uiLobbyFusion/failed"));
                yield return GiveUp();
                yield break;
            }
            uiPopup.ShowPopupMini(Kit.Say("regionSilent", _region.ToUpperInvariant()));
            _region = RoomService.Home;
        }
        setStatus(Kit.Say("uiLobbyFusion/connected"));
        hideLoading();
        yield return Measure();
        if (_lobbyPing > SlowPing)
        {
            Services.Log.Line("High ping detected, trying to ping again...");
            yield return Wait.RealSeconds(AgainSeconds);
            yield return Measure();
        }
        yield return MeasureRegions();
    }

    /// <summary>Without a line the lobby is of no use: it says so and goes back to the title.</summary>
    private IEnumerator GiveUp()
    {
        uiPopup.ShowPopupMini(Kit.Say("CHECK_NETWORK"));
        yield return Wait.RealSeconds(AgainSeconds);
        btnBack();
    }

    private IEnumerator Measure()
    {
        double end = World.RealSeconds + MeasureSeconds;
        yield return Wait.For(() => HLFusionNetwork.runner is not { ServiceRoundTrip: 0 } || World.RealSeconds > end);
        _lobbyPing = (int)((HLFusionNetwork.runner?.ServiceRoundTrip ?? 0) * 1000);
        UpdatePingDisplay(_lobbyPing);
    }

    // ---- Regions ----

    private IEnumerator MeasureRegions()
    {
        List<(string, int Ping)> found = [(_region, _lobbyPing)];
        foreach ((string code, string host) in RoomService.Regions)
        {
            if (code == _region) continue;
            HttpAnswer? answer = null;
            double sent = 0;
            for (int i = 0; i < 2; i++)                      // the first one opens the line, which takes its own time
            {
                sent = World.RealSeconds;
                yield return answer = Services.Http.Send(HttpCall.Get($"{HLServer.protocol}://{host}/health").Seconds(MeasureSeconds, MeasureSeconds));
            }
            if (answer is { IsSuccess: true }) found.Add((code, (int)((World.RealSeconds - sent) * 1000)));
        }
        regions = [.. found.OrderBy(static r => r.Ping)];
        ShowRegions();
    }

    /// <summary>Without another one there is nothing to choose.</summary>
    public void ShowRegions()
    {
        Dropdown list = Part<Dropdown>("ServerList");
        list.node.Show(regions.Count > 1);
        var present = Get<HLLobbyPlayers>();
        list.Options = [.. regions.Select(r => $"{r.Code.ToUpperInvariant()} {r.Ping}ms {Kit.Say("{0}p", present.GetPlayerCount(r.Code))}")];
        list.SetSilently(regions.FindIndex(static r => r.Code == _region));
    }

    /// <summary>The lobby opens anew, with the rooms of another region.</summary>
    public void btnRegion(string r)
    {
        Common.PlaySound("sfxClick1");
        if (!uiFade.fadeAndLoad(Global.isCoop ? "uiLobbyFusion" : "uiLobbyPVPFusion", node)) return;
        _region = r;
    }

    public void UpdatePingDisplay(int ping)
    {
        const float WorstPing = 500;
        float share = Math.Clamp(ping / WorstPing, 0, 1);
        Part("currentServer/barlatency").Show(ping > 0);
        Part<Text>("currentServer/barlatency/txtlatency").Value = ping + " ms";
        Part<Skin>("currentServer/barlatency/barlatencyfill").Color = new(share, 1 - share, 0);
    }
}
