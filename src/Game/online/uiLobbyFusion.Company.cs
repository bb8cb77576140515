namespace Strovia.Game.online;

/// <summary>Friends who open a room each would wait for one another alone. So whoever opens a second one is told of the first.</summary>
public sealed partial class uiLobbyFusion
{
    /// <summary>In the house of a friend everybody knows everybody. Among strangers there are always other rooms.</summary>
    internal static bool IsAmongFriends => ServerAddress.IsOwn || ServerAddress.IsVisit;

    /// <summary>The player is choosing what to play in his room. The others hear of it.</summary>
    internal bool OpensRoom => isOpening || !Get<Canvas>().Enabled;

    private bool isOpening;

    /// <summary>Rooms beside which the player wants one of his own.</summary>
    private readonly HashSet<string> declined = [];

    private RoomInfo? OtherRoom => !IsAmongFriends ? null
        : rooms.FirstOrDefault(r => r.Has("gameMode") && r.PlayerCount < r.MaxPlayers && r.Text("pw") == "" && !IsTooSlow(r) && !declined.Contains(r.Name));

    /// <param name="open">Opens the player's own room.</param>
    private void OpenUnlessThereIsOne(Action open)
    {
        if (OtherRoom is { } room)
            Ask(Kit.Say("uiLobbyFusion/hasRoom", Shown(room.Text("name"), LongestTitle)), "uiLobbyFusion/goIn", () =>
            {
                isOpening = false;
                blockBtnFrame = 0;                           // a quick answer is no second press
                TryJoin(room);
            }, () =>
            {
                declined.Add(room.Name);
                open();
            });
        else if (IsAmongFriends && Get<HLLobbyPlayers>().Opener is { } opener)
            Ask(Kit.Say("uiLobbyFusion/isOpening", opener), "uiLobbyFusion/wait", static () => { }, open);
        else open();
    }

    /// <summary>Whoever goes back has chosen neither, and is in the lobby again.</summary>
    private void Ask(string what, string yes, Action onYes, Action onNo) =>
        uiPopup.ShowPopupYesNo(Kit.Say("uiLobbyFusion/together"), what, () => onYes(), () =>
        {
            if (HolCtrlUI.IsBackAsked) isOpening = false;
            else onNo();
        }, Kit.Say(yes), Kit.Say("uiLobbyFusion/openAnother"));

    /// <summary>What stands where no rooms are.</summary>
    internal void ShowEmpty()
    {
        ShowTeam();
        if (isBroken) return;
        Part<Text>("txtEmpty").Value = Get<HLLobbyPlayers>().Opener is { } opener ? Kit.Say("uiLobbyFusion/opens", opener)
            : !ServerAddress.IsOwn ? Kit.Say(node.Name + "/txtEmpty")
            : IsAtHomeAlone ? Kit.Say("ownServer/alone")
            : Invitation == "" ? Kit.Say("noNetwork") : Kit.Say("ownServer/open", Invitation);
    }
}
