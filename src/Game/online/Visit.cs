namespace Strovia.Game.online;

/// <summary>A friend may close his game at any time. Whoever is with him then finds himself at home again, as soon as he does nothing else.</summary>
public sealed class Visit : Component
{
    /// <summary>A short gap in the line is no farewell.</summary>
    private const double Patience = 7;

    private double? heard;

    private static bool IsWaiting => Exists(uiLobbyFusion.Instance) || Exists(uiMatchMakingLobby.Instance) || Exists(uiTitle.instance)
        || (Exists(UIGame.instance) && Global.isMulti);

    public override void OnFrame()
    {
        if (HLAuth.socket is { IsOpen: true }) heard = RealSeconds;
        if (RealSeconds - heard < Patience || heard == null || !IsWaiting) return;
        heard = null;
        Global.GoHome(Kit.Say("friendGone"));
    }
}
