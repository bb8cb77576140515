using System.Collections;

namespace Strovia.Game.online;

/// <summary>Keeps friends from opening a room each and waiting alone: before a second room is opened, the player is told of the first.</summary>
public sealed partial class uiLobbyFusion
{
    private static HLLobbyPlayers Company => HLLobbyPlayers.Instance;

    /// <summary>The player is setting up a room. The others in the lobby see that.</summary>
    internal bool OpensRoom => isOpening || !Get<Canvas>().Enabled;

    private bool isOpening;

    /// <summary>The player was told of another room, but wants to open one anyway.</summary>
    private bool wantsOwn;

    private RoomInfo? OtherRoom => !Company.IsAmongFriends ? null
        : rooms.FirstOrDefault(r => r.Has("gameMode") && r.PlayerCount < r.MaxPlayers && !IsTooSlow(r));

    /// <param name="open">Opens the player's own room.</param>
    private void OpenUnlessThereIsOne(Action open)
    {
        wantsOwn = false;
        if (OtherRoom is { } room) AskIn(room, open);
        else if (Company.IsAmongFriends && Company.Opener is { } opener)
            Ask(Kit.Say("uiLobbyFusion/isOpening", opener), "uiLobbyFusion/wait", () => StartRoutine(WaitForOpener()), open);
        else if (Company.IsAmongFriends && Company.Find(static p => p.Searches) is { } rival)
            Ask(Kit.Say("uiLobbyFusion/looksForRival", rival.Name), "uiLobbyPVPFusion/btnPVPMatchMaking", () => Search("uiMatchMakingLobby"), open);
        else open();
    }

    private void AskIn(RoomInfo room, Action open) =>
        Ask(Kit.Say("uiLobbyFusion/" + (IsLocked(room) ? "hasLockedRoom" : "hasRoom"), Shown(room.Text("name"), LongestTitle)), "uiLobbyFusion/goIn", () =>
        {
            isOpening = false;
            GoIn(room);
        }, open);

    /// <summary>Enters the friend's room as soon as it exists, unless the friend gives up or the player does something else.</summary>
    private IEnumerator WaitForOpener()
    {
        for (double end = World.RealSeconds + ReturnSeconds; OtherRoom == null && World.RealSeconds < end;)
        {
            if (Company.Opener != null) end = World.RealSeconds + ReturnSeconds;
            yield return null;
        }
        if (OtherRoom is { } room && !OpensRoom && uiPopup.Question == null) GoIn(room);
    }

    /// <summary>Enters a friend's room to fight, not to watch.</summary>
    private void GoIn(RoomInfo room)
    {
        fightsIn = room.Name;
        blockBtnFrame = 0;                                   // a quick answer is no second press
        TryJoin(room);
    }

    private string fightsIn = "";

    /// <summary>Enters a room that was found on another screen.</summary>
    internal IEnumerator GoTo(string name)
    {
        yield return null;                                   // lets the screen with the question close, so that the next one can open
        double end = World.RealSeconds + ReturnSeconds;
        yield return Wait.For(() => HasPlace(name) || World.RealSeconds > end);
        if (rooms.FirstOrDefault(r => r.Name == name) is { } room) GoIn(room);
        else uiPopup.ShowPopupMini(Kit.Say("hostLeft"));
    }

    /// <summary>Going back chooses neither, and stays in the lobby.</summary>
    private void Ask(string what, string yes, Action onYes, Action onNo) =>
        uiPopup.ShowPopupYesNo(Kit.Say("uiLobbyFusion/together"), what, () => onYes(), () =>
        {
            wantsOwn = !HolCtrlUI.IsBackAsked;
            if (wantsOwn) onNo();
            else isOpening = false;
        }, Kit.Say(yes), Kit.Say("uiLobbyFusion/openAnother"));

    /// <param name="players">Who is there, a line for each.</param>
    internal void ShowPlayers(string players)
    {
        Part<Text>("lobbyPlayers").Value = players;
        ShowRegions();
        ShowEmpty();
    }

    /// <summary>The text in place of an empty list of rooms.</summary>
    internal void ShowEmpty()
    {
        ShowTeam();
        if (isBroken) return;
        Part<Text>("txtEmpty").Value = Company.News ?? (
            !Global.Place.isOwn ? Kit.Say(node.Name + "/txtEmpty")
            : IsAtHomeAlone ? Kit.Say("ownServer/alone")
            : Invitation == "" ? Kit.Say("noNetwork") : Kit.Say("ownServer/open", Invitation));
    }
}
