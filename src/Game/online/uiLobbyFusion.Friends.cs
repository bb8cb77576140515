namespace Strovia.Game.online;

/// <summary>Playing with friends: one player opens the server inside the game, and the others visit it.</summary>
public sealed partial class uiLobbyFusion
{
    private static void BuildFriends(Kit left, uiLobbyFusion lobby)
    {
        const float Top = 604, High = 72;
        Kit strip = left.Group("friends").Says("uiFriends");
        strip.Button("btnLetIn", 42, Top, 346, High, lobby.btnLetIn, Tones.Info, size: 23, icon: "people");
        strip.Button("btnGoTo", 402, Top, 346, High, lobby.btnGoTo, Tones.Info, size: 23, icon: "next");
        strip.Text("txtPlace", 58, Top + 24, 420, 18, style: TextStyle.Body, colour: Tones.Hint, text: "");
        strip.Text("txtAddress", 58, Top + 58, 400, 32, colour: Tones.Yellow, text: "");
        strip.Button("btnCopy", 462, Top, 114, High, lobby.btnCopy, Tones.Yes, size: 21);
        strip.Button("btnLock", 588, Top, 158, High, lobby.btnLock, Tones.Quiet, size: 21);
        strip.Button("btnHome", 532, Top, 214, High, lobby.btnHome, Tones.Info, size: 23, icon: "back");
    }

    private static string Invitation => ServerAddress.Home?.Invitation ?? "";

    /// <summary>The player uses the server inside the game and hasn't opened it to others.</summary>
    internal static bool IsAtHomeAlone => Global.Place.isOwn && ServerAddress.Home is not { IsOpen: true };

    /// <summary>Shows whether others can join, and the address that they have to type.</summary>
    private void ShowFriends()
    {
        ServerAddress.Home?.Host = uiAccounts.IsUnnamed ? "" : Global.playerName;
        string invitation = Global.Place.isOwn ? Invitation : "";
        bool isClosed = IsAtHomeAlone, isGuest = !Global.Place.isOwn, isOpen = !isClosed && !isGuest, isCut = isOpen && invitation == "";
        foreach ((string button, bool isShown) in new[]
            { ("btnLetIn", isClosed), ("btnGoTo", isClosed), ("btnCopy", invitation != ""), ("btnLock", isOpen), ("btnHome", isGuest) })
            Part("friends/" + button).Show(isShown);
        Part("friends").Show(ServerAddress.Home != null);
        Part<Text>("friends/txtPlace").Value = isClosed || isCut ? "" : Kit.Say(isGuest ? "uiFriends/isGuest" : "uiFriends/isOpen");
        Part<Text>("friends/txtAddress").Value = isGuest ? ServerAddress.Place : isCut ? Kit.Say("uiFriends/isCut") : invitation;
        Part("btnAccount").SetText("txt", Kit.Say(uiAccounts.IsUnnamed ? "uiLobbyFusion/chooseName" : node.Name + "/btnAccount"));
        Part<Skin>("btnAccount").Color = uiAccounts.IsUnnamed ? Tones.Yes : Tones.Quiet;
        ShowEmpty();
    }

    // ---- Letting them in ----

    public void btnLetIn()
    {
        if (IsTooFast()) return;
        Common.PlaySound("sfxClick1");
        LetIn(this, ShowFriends);
    }

    /// <summary>Opens the server inside the game to others, or says why not.</summary>
    /// <param name="screen">The screen that asks for it.</param>
    internal static void LetIn(GameScreen screen, Action done)
    {
        if (ServerAddress.Home is not { } home) return;
        uiLoading.showLoading("friends");
        home.LetIn(problem =>
        {
            uiLoading.hideLoading("friends");
            if (problem != null) HLServer.Show(screen.node, Kit.Say(problem), () => uiPopup.ShowPopupOK(Kit.Say("uiFriends/btnLetIn"), Kit.Say(problem)));
            else if (Exists(screen)) done();
        });
    }

    public void btnCopy()
    {
        Common.PlaySound("sfxClick1");
        Services.Device.Clipboard = Invitation;
        uiPopup.ShowPopupMini(Kit.Say("isCopied", Invitation));
    }

    public void btnLock()
    {
        if (IsTooFast()) return;
        Common.PlaySound("sfxBack1");
        if (ServerAddress.Home is not { } home) return;
        uiLoading.showLoading("friends");
        home.Close(() =>
        {
            uiLoading.hideLoading("friends");
            if (Exists(this)) ShowFriends();
        });
    }

    // ---- Going to them ----

    public void btnGoTo()
    {
        if (IsTooFast()) return;
        Common.PlaySound("sfxClick1");
        Instantiate("uiGoToFriend");
    }

    public void btnHome()
    {
        if (IsTooFast()) return;
        Common.PlaySound("sfxBack1");
        Global.OfferHome();
    }
}
