namespace Strovia.Game.economy;

/// <summary>The draft shop: a draft for coins, a better one for gems, or a fighter of one's own choice.</summary>
public sealed class uiTeamPreDraft : GameScreen
{
    private const int Gap = 30;

    public static ref string? backTo => ref Global.My.menus.draftShopBackTo;

    public static Node Build()
    {
        Kit screen = Kit.Screen("uiTeamPreDraft");
        var shop = screen.Root.Add<uiTeamPreDraft>();
        screen.Backdrop(Tones.Info, Tones.Sea, 640, 330);
        screen.BackButton(shop.btnBack);
        screen.Headline();
        Offer(screen, "btnValue", "txtValue", 96, shop.btnValue, Tones.Go, ["Joe", "Rusty", "Pauline"], "coin", Prices.DraftCoins).node.Add<HLSetFocus>();
        Offer(screen, "btnSpecial", "txtSpecial", 656, shop.btnSpecial, Tones.Magic, ["Raven", "Redoz", "Hamlet"], "gem", Prices.DraftGems);
        screen.Bottom.Button("btnDirect", 96, 604, 380, 74, shop.btnDirect, Tones.Yes, size: 28, icon: "people");
        screen.Bottom.Button("btnChance", 500, 604, 220, 74, shop.btnChanceTable, size: 24);
        Kit purse = screen.Right.Top.Group("currency");
        purse.Purse("txtCoins", "coin", 930, 18, 166, "", shop.btnShop);
        purse.Purse("txtGems", "gem", 1108, 18, 148, "", shop.btnShop);
        return screen.Root;
    }

    private static Button Offer(Kit screen, string name, string text, float x, Action click, Rgba colour, string[] cast, string icon, int cost)
    {
        Button offer = screen.PlateButton(name, x, 118, 528, 450, click, colour);
        Kit inside = screen.In(offer);
        inside.Image("light", x + 6, 124, 516, 438, Kit.StudioSheet, "offerLight");
        for (int i = 0; i < cast.Length; i++)
        {
            inside.Shadow("shadow" + i, x + 124 + i * 140, 396, 170);
            inside.Fighter("cast" + i, cast[i], "stand", x + 124 + i * 140, 396, 172, i == 2, speed: .8f, room: (x + 16, 184, x + 512));
        }
        inside.Text("txt", x + 264, 172, 460, 42, Align.Center, TextStyle.Headline, text: Kit.Say("uiTeamPreDraft/" + name));
        inside.TextBox(text, x + 40, 406, 448, 58, 22, text: Kit.Say("uiTeamPreDraft/" + text, Global.GetStarMax()));
        inside.Icon("icon", icon, x + 196, 518, 22);
        inside.Text("txtPrice", x + 230, 531, 200, 38, text: Kit.Number(cost));
        return offer;
    }

    public override void OnStart()
    {
        ShowPurse();
        Global.saveRecord(true);
    }

    public override void OnReturn() => ShowPurse();

    private void ShowPurse()
    {
        Part("currency/txtCoins").SetText("txt", Wallet.Coins);
        Part("currency/txtGems").SetText("txt", Wallet.Gems);
    }

    public void btnBack() => GoBack(backTo);

    public void btnChanceTable() => Cover("uiChances");

    public void btnValue()
    {
        if (!MayClick()) return;
        if (uiCharDraft.IsComplete("valueDraft")) Shortage.OfFighters();
        else if (Global.coins >= Prices.DraftCoins) uiPopup.ShowPopupValueDraft(ConfirmValue, static () => { });
        else Shortage.OfCoins(Prices.DraftCoins);
    }

    private void ConfirmValue()
    {
        if (Global.coins >= Prices.DraftCoins) Draft("valueDraft");
        else Shortage.OfCoins(Prices.DraftCoins);
    }

    public void btnSpecial()
    {
        if (!MayClick()) return;
        if (uiCharDraft.IsComplete("rareDraft4")) Shortage.OfFighters();
        else if (Global.gems >= Prices.DraftGems) uiPopup.ShowPopupRareDraft(ConfirmSpecial, static () => { });
        else Shortage.OfGems(Prices.DraftGems);
    }

    private void ConfirmSpecial()
    {
        if (Global.gems >= Prices.DraftGems) Draft("rareDraft4");
        else Shortage.OfGems(Prices.DraftGems);
    }

    private void Draft(string kind)
    {
        uiCharDraft.backTo = "uiTeamPreDraft";
        HLServer.HLStartCoroutine(HLServer.getDraft(kind, "uiTeamPreDraft", node));
    }

    private bool MayClick()
    {
        if (!MayPress(Gap)) return false;
        Common.PlaySound("sfxClick1");
        return true;
    }

    public void btnDirect()
    {
        if (!MayClick()) return;
        uiDirect.backTo = "uiTeamPreDraft";
        uiFade.fadeAndLoad("uiDirect", node);
    }

    public void btnShop()
    {
        uiPopupShop.backTo = "uiTeamPreDraft";
        Leave("uiPopupShop");
    }
}
