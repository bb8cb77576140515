using static Strovia.Game.core.MatchRecord;

namespace Strovia.Game.economy;

/// <summary>Four offers side by side. The pet and the friend share a place, since only one of them is offered.</summary>
public sealed partial class uiBoost
{
    private const float Left = 48, Top = 146, Wide = 284, High = 400, Step = 300;

    private static readonly Rgba[] colours = [Tones.Go, Tones.Info, Tones.Yes, Tones.Coin, Tones.Magic];

    public static Node Build()
    {
        Kit kit = Kit.Screen("uiBoost");
        uiBoost screen = kit.Root.Add<uiBoost>();
        Action[] choose = [screen.btnBomb, screen.btnDoubleXP, screen.btnDoubleHP, screen.btnPet, screen.btnFriend];
        kit.Backdrop(Tones.Panel, Tones.Dusk, 640, 330);
        Kit offers = kit.Group("uiPopupShop");
        offers.Tag("txtHeader", 640, 36, 520, 76);
        offers.BackButton(screen.btnBack);
        AddWallet(offers.Right.Top.Group("currency"));
        for (int i = 0; i < Count; i++) AddOffer(offers, i, choose[i]);
        offers.Text("txtCost", 900, 648, 200, 44, Align.Right, text: "", icon: "coin");
        offers.Button("btnOK", 948, 572, Wide, 108, screen.btnOK, Tones.Go, size: 46, icon: "fist");
        offers.Button("btnEarn", Left, 588, Wide, 84, screen.btnEarnBoost, Tones.Magic, size: 30, icon: HLAds.Sign);
        return kit.Root;
    }

    private static void AddWallet(Kit wallet)
    {
        (string Icon, string Text, float X, float Width)[] purses = [("coin", "txtCoins", 968, 152), ("gem", "txtGems", 1134, 124)];
        foreach (var (icon, text, x, width) in purses)
        {
            wallet.Panel("bg" + icon, x, 18, width, 38, slant: Skin.CommonSlant, radius: 9, line: 4, drop: 4, hasDots: false)
                .Icon("icon", icon, x + 20, 37, 15);
            wallet.Text(text, x + 42, 45, width - 54, 22, text: "");
        }
    }

    private static void AddOffer(Kit offers, int id, Action choose)
    {
        float x = Left + Math.Min(id, Pet) * Step, middle = x + Wide / 2;
        Kit inside = offers.In(offers.OfferCard("btnBuy" + id, x, Top, Wide, High, colours[id], choose));
        if (id == Friend) AddFriend(inside, middle);
        else inside.Image("pic", middle - 82, Top + 36, 164, 164, "boosts", "boost" + id);
        inside.Text("txtName", middle, Top + 286, Wide - 36, 30, Align.Center, TextStyle.Button, text: Kit.Say($"uiBoost/btnBuy{id}"));
        inside.TextBox("txtBuy" + id, x + 16, Top + 294, Wide - 36, 50, 19);
        inside.Text("txtPrice", x + 26, Top + 382, 110, 30, text: Kit.Number(Prices.BoostCoins[id]), icon: "coin");
        inside.Tag("txtStart", x + Wide - 84, Top + 350, 112, 40, Tones.Yes);
        inside.Mark("iconTick", x + Wide - 16, Top + 16, 24).node.Active = false;
    }

    /// <summary>Removes an offer, and moves the others together.</summary>
    private void TakeAway(int id)
    {
        Offer(id).Active = false;
        for (int i = 0; i < Count; i++) Offer(i).Part<Rect>().Position += new Vec2((i < id ? Step : -Step) / 2, 0);
    }

    private static void AddFriend(Kit inside, float middle)
    {
        Kit card = inside.Group("card").Group("cardGroup");
        card.Portrait("pic", middle - 92, Top + 26, 184, 172, colour: Tones.Yellow, slant: .04f);
        card.Tag("txtChar", middle, Top + 186, 190, 40, Tones.Navy, "");
    }
}
