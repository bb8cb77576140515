using System.Collections;

namespace Strovia.Game.online;

/// <summary>The line to the room service. There is one service, so its region is what it calls itself.</summary>
public sealed partial class uiLobbyFusion
{
    private const double MeasureSeconds = 2, AgainSeconds = 1;

    public static string _region = "hk";
    /// <summary>Milliseconds to the room service and back; 0 before it was measured.</summary>
    public static int _lobbyPing;

    /// <summary>Where a room of the chosen mode is listed. Players whom the server has flagged meet only each other.</summary>
    private static string RoomList => LobbyName(Global.isCoop ? "COOP" : "PVP");

    /// <summary>A lobby of this version; players whom the server has flagged have their own.</summary>
    public static string LobbyName(string name) => CUSTOM_LOBBY_NAME + name + (Global.isHacker ? "_flagged" : "");

    /// <summary>Leaves the room and the service.</summary>
    public static void Disconnect()
    {
        if (Exists(FusionMenu.Instance)) DestroyNow(FusionMenu.Instance.fusionNetworkRunnerObj);
    }

    private IEnumerator Connect()
    {
        _lobbyPing = 0;
        setStatus(Kit.Say("uiLobbyFusion/connecting"));
        showLoading();
        yield return FusionMenu.getInstance().InitNetwork();
        RoomAnswer answer = HLFusionNetwork.runner.JoinLobby(RoomList);
        yield return answer;
        if (!answer.IsOk)
        {
            Services.Log.Error("Failed to Start: " + answer.Reason);
            setStatus(Kit.Say("uiLobbyFusion/failed"));
            yield return GiveUp();
            yield break;
        }
        _region = HLFusionNetwork.runner.Region;
        setStatus(Kit.Say("uiLobbyFusion/connected"));
        hideLoading();
        yield return Measure();
        if (_lobbyPing <= SlowPing) yield break;
        Services.Log.Line("High ping detected, trying to ping again...");
        yield return Wait.RealSeconds(AgainSeconds);
        yield return Measure();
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

    public void UpdatePingDisplay(int ping)
    {
        const float WorstPing = 500;
        float share = Math.Clamp(ping / WorstPing, 0, 1);
        Part("currentServer/barlatency").Show(ping > 0);
        Part("currentServer/barlatency/txtlatency").Get<Text>().Value = ping + " ms";
        Part("currentServer/barlatency/barlatencyfill").Get<Skin>().Color = new(share, 1 - share, 0);
    }
}
