using System.Globalization;

namespace Strovia.Game.economy;

/// <summary>A market stall: the shopkeeper on the left, and offers whose heaps grow with the amount.</summary>
public sealed partial class uiPopupShop
{
    private const float OfferTop = 196, OfferWidth = 240, OfferHeight = 442;
    private const int Sayings = 5;
    private static readonly float[] places = [462, 722, 982];

    public static void RegisterTemplates()
    {
        HLCoinSpawner.RegisterTemplate();
        HLGemsSpawner.RegisterTemplate();
        Templates.Register("uiPopupShop", BuildCoins);
        Templates.Register("uiPopupShopTokens", BuildTokens);
    }

    private static Node BuildCoins()
    {
        (Kit screen, Kit offers, uiPopupShop shop) = Stall("uiPopupShop", Common.RndReal(Sayings));
        offers.Tag("btnGems", 846, 128, 286, 48);
        Button few = AddOffer(offers, "btn500", places[0], Tones.Info, "coins4", 500, "1", "gem", shop.btn500Coins);
        Button many = AddOffer(offers, "btn5500", places[1], Tones.OfType(2), "coins15", 5500, "10", "gem", shop.btn5500Coins);
        Button advert = AddOffer(offers, "btn250", places[2], Tones.Magic, "coins2", AdvertCoins, "", "tv", shop.btnAds, "txtNotification");
        offers.In(advert).News("iconNotification", places[2] + OfferWidth - 8, OfferTop + 6);
        Button done = AddOffer(offers, "btn250Done", places[2], Tones.Off, "coins2", AdvertCoins, "", "tv", null, "txtNotification", "btn250");
        done.Interactable = false;
        AddSign(offers.In(done));
        foreach (Button exchange in (Button[])[few, many])
            AddCross(offers.In(exchange), exchange == few ? places[0] : places[1]);
        many.node.Add<HLSetFocus>();
        AddFlights(screen, few.node, many.node, advert.node);
        return screen.Root;
    }

    private static Node BuildTokens()
    {
        (Kit screen, Kit offers, uiPopupShop shop) = Stall("uiPopupShopTokens", 0);
        AddOffer(offers, "btnBuyTokens1", places[0], Tones.Info, "tokens3", 3, "1", "gem", shop.btnBuyTokens1);
        AddOffer(offers, "btnBuyTokens5", places[1], Tones.OfType(2), "tokens20", 20, "5", "gem", shop.btnBuyTokens5).node.Add<HLSetFocus>();
        AddSign(offers.In(AddOffer(offers, "btnAds", places[2], Tones.Magic, "tokens1", 1, "", "tv", shop.btnAdsToken, "txtNotification")));
        Text purse = screen.Right.Top.Purse("tokens", "token", 852, 18, 102, "");
        purse.node.Add(new HLGetServerWalletInfo { tokens = purse });
        AddQuestion(screen, "uiPopupBuyTokens3", shop.doBuyTokens1, shop.closeBuyTokens1);
        AddQuestion(screen, "uiPopupBuyTokens20", shop.doBuyTokens5, shop.closeBuyTokens5);
        AddFlights(screen, null, null, null);
        return screen.Root;
    }

    private static (Kit Screen, Kit Offers, uiPopupShop Shop) Stall(string name, int saying)
    {
        Kit screen = Kit.Screen(name);
        var shop = screen.Root.Add<uiPopupShop>();
        screen.Root.Add<Modal>();
        screen.Set("market");
        Kit stall = screen.Left.Bottom.Group("stall", 0, 120, 430, 600);
        stall.Fighter("shopkeeper", "Joe", "pose:boss:happy", 190, 640, 440, speed: .5f);
        stall.Image("counter", -400, 560, 820, 400, Kit.StudioSheet, "counter");
        stall.Image("takings", 266, 500, 150, 86, Kit.StudioSheet, "coins9");
        stall.Speech(Global.gems >= ManyGems ? "txtShopkeeper" + saying : "txtNoGems", 36, 138, 330, 72, 216, 240);
        screen.BackButton(shop.btnBack).Get<HLCheckButtonPress>().isAPopup = true;
        screen.Headline();
        Wallet.Build(screen, null, null);
        Kit offers = screen.Group("uiPopupShop").Panel("panelLeft", 430, 152, 826, 520);
        return (screen, offers, shop);
    }

    private static Button AddOffer(Kit offers, string name, float x, Rgba colour, string heap, int amount, string price, string priceIcon,
        Action click, string priceName = "txtPrice", string title = null)
    {
        const float PriceHeight = 60;
        float middle = x + OfferWidth / 2, priceTop = OfferTop + OfferHeight - 78;
        Button card = offers.PlateButton(name, x, OfferTop, OfferWidth, OfferHeight, click, colour);
        (card.Get<Skin>().Slant, card.Get<Skin>().HasDots) = (.03f, false);
        Kit inside = offers.In(card);
        inside.Image("light", x + 5, OfferTop + 5, OfferWidth - 10, OfferHeight - 10, Kit.StudioSheet, "offerLight");
        inside.Text("txt", middle + 4, OfferTop + 42, OfferWidth - 36, 24, Align.Center, TextStyle.Label, text: offers.TextOf(title ?? name));
        inside.Image("heap", middle - 110, OfferTop + 98, 220, 150, Kit.StudioSheet, heap);
        inside.Text("txtAmount", middle, OfferTop + 314, OfferWidth - 30, 46, Align.Center, TextStyle.Headline,
            text: amount.ToString("N0", CultureInfo.InvariantCulture));
        inside.Face("face", x + 16, priceTop, OfferWidth - 36, PriceHeight, priceIcon == "gem" ? Tones.Yes : colour);
        inside.Text(priceName, middle - 2, priceTop + 41, OfferWidth - 70, 30, Align.Center, TextStyle.Button, text: price, icon: priceIcon);
        return card;
    }

    /// <summary>Says why there is no advert.</summary>
    private static void AddSign(Kit offer) => offer.Tag("txtDesc", places[2] + OfferWidth / 2, OfferTop + 66, 190, 42, Tones.Navy, "");

    /// <summary>Springs up when the player has too few gems.</summary>
    private static void AddCross(Kit offer, float x)
    {
        Node cross = offer.Mark("iconX", x + OfferWidth / 2, OfferTop + 200, 50, icon: "cross", colour: Tones.Red).node;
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

    private static void AddFlights(Kit screen, Node few, Node many, Node advert)
    {
        screen.Root.Add(new HLCoinSpawner
        {
            layer = screen.Group("flights").Node, endPoint = screen.Node.Find("wallet/coins/icon"), spawner500 = few, spawner5500 = many, spawner250 = advert,
        });
    }
}
