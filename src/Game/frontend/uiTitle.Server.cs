using System.Collections;

namespace Strovia.Game.frontend;

/// <summary>What the title asks the server. Both questions go on when the player has left already.</summary>
public sealed partial class uiTitle
{
    /// <summary>Opens the daily prize by itself for those in this variant.</summary>
    private const string AutoOpenTest = "title_auto_open_daily";

    private const double RestSeconds = .7;

    private static string Address(string call) => $"{HLServer.protocol}://{HLServer.host}/api/{call}";

    /// <summary>A title that was left before there was a session leaves the question to the next one.</summary>
    public IEnumerator GetDaily()
    {
        yield return Wait.For(() => HLAuth.token() != "" || !Exists(this));
        if (!Exists(this)) yield break;
        HttpAnswer answer = HLServer.Send(HttpCall.Get(Address("dailyprize2")).With("token", HLAuth.token()));
        yield return answer;
        ServerReply.Take(answer, reply =>
        {
            uiDaily.Read(reply);
            if (Exists(this)) StartRoutine(OfferDaily());
        });
    }

    private IEnumerator OfferDaily()
    {
        Part("btnDaily").Show(Global.hasFirstDraft);
        Part("btnDaily/iconNotification").Show(!uiDaily.hasClaimed);
        // The title opens by a curtain, and a hand that moves is on its way to something.
        yield return Wait.For(() => !Exists(uiFade.instance) && (hasChosen || RealSeconds - movedAt > RestSeconds));
        bool isWaiting = MayLeave && !hasChosen && !Modal.IsCovered(node) && !uiDaily.hasClaimed && !uiDaily.hasShown;
        bool isOwnStart = HLProcessDeepLinkMngr.deeplinkURL.Contains("[none]");
        if (isWaiting && isOwnStart && ExperimentManager.IsVariant(AutoOpenTest, "b")) btnDaily(mute: true);
    }

    public IEnumerator GetDateTime()
    {
        HttpAnswer answer = Services.Http.Send(HttpCall.Get(Address("datetime")));
        yield return answer;
        if (HLServer.isDebug && answer.IsSuccess) Services.Log.Line(answer.Text);
        ServerReply.Take(answer, static reply =>
        {
            if (reply["datetime"]?.GetValue<long>() is not { } now || reply["unixtime"]?.GetValue<long>() is not { } unix) return;
            (Global.svrDate, Global.svrTime, Global.svrUnixTime) = (now / 1_000_000, now / 10_000, unix);
            Global.Server.clockAhead = unix - new DateTimeOffset(Services.Device.UtcNow).ToUnixTimeSeconds();
        });
    }
}
