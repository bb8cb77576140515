using System.Collections;

namespace Strovia.Game.online;

/// <summary>
/// A friend may close his game at any time. Whoever is with him then finds himself at home again, as soon as he does nothing else. A broken line
/// is no farewell: it is waited for, and the screens say so.
/// </summary>
public sealed class Visit : Component
{
    private const double Patience = 7, LongestBreak = 120, AskSeconds = 3;

    private double? heard;
    private bool isAsking;

    private static bool IsWaiting => Exists(uiLobbyFusion.Instance) || Exists(uiMatchMakingLobby.Instance) || Exists(uiTitle.instance)
        || (Exists(UIGame.instance) && Global.isMulti);

    public override void OnFrame()
    {
        if (Venue.Socket is { IsOpen: true }) heard = RealSeconds;
        if (heard != null && RealSeconds - heard > Patience && IsWaiting && !isAsking) StartRoutine(Look());
    }

    /// <summary>A computer that is there and refuses to answer has no open game any more.</summary>
    private IEnumerator Look()
    {
        isAsking = true;
        HttpAnswer answer = Services.Http.Send(HttpCall.Get(Global.Place.Url("health")).Seconds(AskSeconds, AskSeconds));
        yield return answer;
        bool isClosed = answer.Error == nameof(System.Net.Sockets.SocketError.ConnectionRefused);
        bool isLost = isClosed || (!answer.IsSuccess && RealSeconds - heard > LongestBreak);
        if (isLost && IsWaiting) Global.GoHome(isClosed ? Kit.Say("friendGone") : Kit.Say("friendLost", ServerAddress.Place));
        else
        {
            yield return Wait.RealSeconds(AskSeconds);
            isAsking = false;
        }
    }
}
