using System.Collections;

namespace Strovia.Game.online;

/// <summary>Shown on the way to a friend's server or home. The lobby opens as soon as the player is signed in there.</summary>
public sealed class uiArriving : GameScreen
{
    private const string Runner = "Shishima";
    private const double Patience = 15, AskAgain = .3;

    /// <summary>Message shown at home when the player didn't choose to go there.</summary>
    public string? Why { get; set; }

    public static Node Build()
    {
        Kit screen = Kit.Screen("uiArriving", Layer.Start);
        screen.Root.Add<uiArriving>();
        screen.Backdrop(Tones.Magic, Tones.Dusk, 640, 300);
        screen.Fighter("runner", Runner, "dash", 640, 480, 230, speed: 1.6f);
        screen.TextBox("txtBody", 240, 530, 800, 60, 30, style: TextStyle.Label,
            text: ServerAddress.IsVisit ? Kit.Say("uiArriving/txtBody", Visit.LastAddress) : Kit.Say("uiArriving/txtHome"));
        return screen.Root;
    }

    public override void OnStart() => StartRoutine(Arrive());

    private static bool IsKnown => Global.Visited is { } visit ? visit is { socket.IsOpen: true, rating: >= 0 }
        : HLServer.host == "" || (HLAuth.state == HLAuth.STATE.READY && HLServer.gotServerWallet);

    private IEnumerator Arrive()
    {
        double end = RealSeconds + Patience;
        StartRoutine(FetchModes());
        if (!ServerAddress.IsVisit) HLServer.HLStartCoroutine(HLServer.FetchWallet(static _ => { }));
        yield return Wait.For(() => IsKnown || RealSeconds > end);
        if (ServerAddress.IsVisit && !IsKnown)
        {
            Global.GoHome(Kit.Say("friendSilent"));
            yield break;
        }
        uiFade.fadeAndLoad(Global.isCoop ? "uiLobbyFusion" : Global.isPVP ? "uiLobbyPVPFusion" : "uiTitle", node);
        if (Why is { } why) HLServer.HLStartCoroutine(Tell(why));
    }

    /// <summary>Waits until the fade has ended and this screen is gone.</summary>
    private static IEnumerator Tell(string why)
    {
        yield return Wait.For(static () => !Exists(uiFade.instance));
        uiPopup.ShowPopupOK(Kit.Say("backHome"), why);
    }

    /// <summary>Asks whether versus and the tour are open on the server, with exponential backoff.</summary>
    internal static IEnumerator FetchModes()
    {
        for (double pause = AskAgain; ; pause *= 2)
        {
            HttpAnswer answer = Services.Http.Send(HttpCall.Get(Global.Place.Url("health")).Seconds(Patience, Patience));
            yield return answer;
            var health = new ServerReply(answer).Content;
            if (health["hasPVP2"] is { } versus && health["hasCOOP"] is { } tour)
            {
                (Global.hasPVP, Global.hasCOOP) = ($"{versus}" == "true", $"{tour}" == "true");
                yield break;
            }
            yield return Wait.RealSeconds(pause);
        }
    }
}
