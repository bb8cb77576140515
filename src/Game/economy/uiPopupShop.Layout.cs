namespace Strovia.Game.economy;

/// <summary>A market stall: the shopkeeper on the left, and cards whose heaps grow with the amount.</summary>
public sealed partial class uiPopupShop
{
    private const float First = 462, Step = 260, Top = 196, Width = 240, Height = 442;
    private const int Sayings = 5;

    /// <summary>An offer. Without a price in gems it is a gift or for an advert, and shows how many are left today.</summary>
    private sealed record Ware(string Name, int Place, Rgba Colour, string Heap, int Amount, int Gems = 0)
    {
        public float X => First + Place * Step;
        public float Middle => X + Width / 2;
    }

    private static Ware ForGems((int Gems, int Amount)[] offers, int place, string name, Rgba colour, string heap) =>
        new(name, place, colour, heap, offers[place].Amount, offers[place].Gems);

    public static void RegisterTemplates()
    {
        Templates.Register("uiPopupShop", BuildCoins);
        Templates.Register("uiPopupShopTokens", BuildTokens);
    }

    private static Node BuildCoins()
    {
        (Kit screen, Kit cards, uiPopupShop shop) = Stall("uiPopupShop", Common.RndReal(Sayings));
        cards.Tag("btnGems", 846, 128, 286, 48);
        Ware few = ForGems(Prices.CoinOffers, 0, "btn500", Tones.Info, "coins4");
        Ware many = ForGems(Prices.CoinOffers, 1, "btn5500", Tones.OfType(2), "coins15");
        Ware advert = new("btn250", 2, Tones.Magic, "coins2", Prices.AdvertCoins);
        Ware noAdvert = advert with { Name = "btn250Done", Colour = Tones.Off };
        Kit fewCard = AddCard(cards, few, shop.btn500Coins), manyCard = AddCard(cards, many, shop.btn5500Coins);
        Kit advertCard = AddCard(cards, advert, shop.btnAds), noAdvertCard = AddCard(cards, noAdvert, null);
        AddCross(fewCard, few);
        AddCross(manyCard, many);
        advertCard.News("iconNotification", advert.X + Width - 8, Top + 6);
        noAdvertCard.Node.Get<Button>()?.Interactable = false;
        AddSign(noAdvertCard, noAdvert);
        screen.Root.Add(new HLCoinSpawner
        {
            layer = screen.Group("flights").Node, endPoint = screen.Node.Part("wallet/coins/icon"),
            spawner500 = fewCard.Node, spawner5500 = manyCard.Node, spawner250 = advertCard.Node,
        });
        return screen.Root;
    }

    private static Node BuildTokens()
    {
        (Kit screen, Kit cards, uiPopupShop shop) = Stall("uiPopupShopTokens", 0);
        Ware advert = new("btnAds", 2, Tones.Magic, "tokens1", Prices.AdvertTokens);
        AddCard(cards, ForGems(Prices.TokenOffers, 0, "btnBuyTokens1", Tones.Info, "tokens3"), shop.btnBuyTokens1);
        AddCard(cards, ForGems(Prices.TokenOffers, 1, "btnBuyTokens5", Tones.OfType(2), "tokens20"), shop.btnBuyTokens5);
        AddSign(AddCard(cards, advert, shop.btnAdsToken), advert);
        Text purse = screen.Right.Top.Purse("tokens", "token", 826, 18, 102, "");
        purse.node.Add(new HLGetServerWalletInfo { tokens = purse });
        AddQuestion(screen, "uiPopupBuyTokens3", shop.doBuyTokens1, shop.closeBuyTokens1);
        AddQuestion(screen, "uiPopupBuyTokens20", shop.doBuyTokens5, shop.closeBuyTokens5);
        return screen.Root;
    }

    private static (Kit Screen, Kit Cards, uiPopupShop Shop) Stall(string name, int saying)
    {
        Kit screen = Kit.Screen(name, Layer.Over);
        var shop = screen.Root.Add<uiPopupShop>();
        screen.Root.Add<HLSetCursorOnSelected>();
        screen.Set("market");
        Kit stall = screen.Left.Bottom.Group("stall", 0, 120, 430, 600);
        stall.Fighter("shopkeeper", "Joe", "pose:boss:happy", 190, 640, 440, speed: .5f);
        stall.Image("counter", -400, 560, 820, 400, Kit.StudioSheet, "counter");
        stall.Image("takings", 266, 500, 150, 86, Kit.StudioSheet, "coins9");
        stall.Speech(Global.gems >= Prices.CoinOffers[1].Gems ? "txtShopkeeper" + saying : "txtNoGems", 36, 138, 330, 72, 216, 240);
        screen.BackButton(shop.btnBack).node.Add<HLSetFocus>();         // so that nobody buys anything by pressing repeatedly
        screen.Headline();
        Wallet.Build(screen, null, null);
        return (screen, screen.Group("uiPopupShop").Panel("panelLeft", 430, 152, 826, 520), shop);
    }

    private static Kit AddCard(Kit cards, Ware ware, Action? click)
    {
        const float PriceTop = Top + Height - 78;
        bool isSold = ware.Gems > 0;
        Button button = cards.PlateButton(ware.Name, ware.X, Top, Width, Height, click, ware.Colour);
        (button.Get<Skin>().Slant, button.Get<Skin>().HasDots) = (.03f, false);
        Kit card = cards.In(button);
        card.Image("light", ware.X + 5, Top + 5, Width - 10, Height - 10, Kit.StudioSheet, "offerLight");
        card.Text("txt", ware.Middle + 4, Top + 42, Width - 36, 24, Align.Center,
            text: !isSold && HLAds.AreGifts ? Kit.Say("uiPopupShop/gift") : cards.TextOf(ware.Name));
        card.Image("heap", ware.Middle - 110, Top + 98, 220, 150, Kit.StudioSheet, ware.Heap);
        card.Text("txtAmount", ware.Middle, Top + 314, Width - 30, 46, Align.Center, TextStyle.Headline,
            text: Kit.Number(ware.Amount));
        card.Face("face", ware.X + 16, PriceTop, Width - 36, 60, isSold ? Tones.Yes : ware.Colour);
        card.Text("txtPrice", ware.Middle - 2, PriceTop + (isSold ? 41 : 30), Width - 70, isSold ? 30 : 24, Align.Center, TextStyle.Button,
            text: isSold ? $"{ware.Gems}" : Kit.Say("Free"), icon: isSold ? "gem" : HLAds.Sign);
        if (!isSold) card.Text("txtNotification", ware.Middle - 2, PriceTop + 52, Width - 56, Kit.SmallestText, Align.Center, text: "");
        return card;
    }

    /// <summary>Says why there is no advert.</summary>
    private static void AddSign(Kit card, Ware ware) => card.Tag("txtDesc", ware.Middle, Top + 66, 190, 42, Tones.Navy, "");

    /// <summary>Springs up when the player has too few gems.</summary>
    private static void AddCross(Kit card, Ware ware)
    {
        Node cross = card.Mark("iconX", ware.Middle, Top + 200, 50, icon: "cross", colour: Tones.Red).node;
        cross.Add<PopUp>();
        cross.Active = false;
    }

    private static void AddQuestion(Kit screen, string name, Action yes, Action no)
    {
        (Kit whole, Kit panel) = PopupKinds.Frame(screen, name);
        panel.Icon("icon", "token", 458, 342, 52);
        panel.TextBox("txtBody", 550, 258, 350, 130, align: Align.Left);
        PopupKinds.Focus(PopupKinds.Closes(panel.Button("btnNo", 376, 440, 244, 76, no, Tones.Quiet, size: 33, icon: "cross")));
        panel.Button("btnYes", 652, 440, 254, 76, yes, Tones.Yes, size: 33, icon: "check");
        whole.Node.Active = false;
    }
}
