namespace Strovia.Game.frontend;

/// <summary>Help for a run, for coins. What was bought in this visit can be handed back; what was there before is final.</summary>
public sealed class uiArcadeBoost : Component
{
    public const int Count = 4;
    private const int StepCost = 800, LeaveGap = 100;

    /// <summary>Boosts of the run in the order they were bought: 0 damage, 1 super meter, 2 shield, 3 health.</summary>
    public static readonly List<int> list = [];
    public static uiArcadeBoost instance;

    public int boostLimit = Count;
    private readonly bool[] nonRefund = new bool[Count];
    private int blockClickFrame;

    public static bool hasBoost(int boostID) => Global.isArcade && list.Contains(boostID);
    public static int GetBoostCost(int boostID) => (boostID + 1) * StepCost;

    public static Node Build()
    {
        Kit screen = Kit.Screen("uiArcadeBoost", order: 200);
        var boosts = screen.Root.Add<uiArcadeBoost>();
        screen.Backdrop(Tones.Magic);
        screen.Headline();
        Kit shop = screen.Group("uiPopupShop");
        for (int i = 0; i < Count; i++)
        {
            int id = i;
            float x = 76 + i * 288;
            Button buy = shop.PlateButton("btnBuy" + i, x, 150, 264, 370, () => boosts.btnBuy(id));
            Kit card = shop.In(buy);
            card.Image("pic", x + 62, 172, 140, 140, "boosts", "boost" + i);
            card.TextBox("txtName", x + 18, 318, 228, 40, 26, style: TextStyle.Button, text: Kit.Say($"uiArcadeBoost/btnBuy{i}"));
            card.TextBox("txtWhat", x + 22, 360, 220, 78, 19, text: Kit.Say($"uiArcadeBoost/txtBuy{i}"));
            card.Icon("coin", "coin", x + 82, 476, 18);
            card.Text("txtCost", x + 108, 487, 130, 30, text: "");
            card.Mark("iconTick", x + 246, 170, 22).node.Active = false;
            if (i == 0) buy.node.Add<HLSetFocus>();
        }
        screen.Right.Bottom.Button("btnOK", 960, 580, 270, 92, boosts.btnOK, Tones.Yes, size: 38, icon: "check")
            .node.Add(new HLCheckButtonPress { PressBack = true });
        return screen.Root;
    }

    private Node Buy(int id) => node.Find($"Canvas/iPhoneXScaling/uiPopupShop/btnBuy{id}");

    public override void OnStart()
    {
        for (int id = 0; id < Count; id++)
        {
            Buy(id).SetText("txtCost", $"{GetBoostCost(id)}");
            if (!hasBoost(id)) continue;
            nonRefund[id] = true;
            Buy(id).Get<Image>().Color = Rgba.White.WithAlpha(.5f);
            Buy(id).Get<Button>().Interactable = false;
        }
        instance = this;
        updateDisplay();
    }

    public void updateDisplay()
    {
        for (int id = 0; id < Count; id++) Buy(id).Find("iconTick").Show(list.Contains(id));
    }

    public void btnBuy(int boostID)
    {
        if (nonRefund[boostID]) return;
        int cost = GetBoostCost(boostID);
        if (list.Remove(boostID)) Global.addCoin(cost);
        else if (Global.coins < cost)
        {
            Common.PlaySound("sfxError1");
            uiPopup.ShowPopupCoins(() => HLGetServerWalletInfo.btnCoins(), static () => { });
            return;
        }
        else
        {
            Common.PlaySound("sfxClick1");
            Global.deductCoin(cost);
            list.Add(boostID);
            if (list.Count > boostLimit)
            {
                Global.addCoin(GetBoostCost(list[0]));
                list.RemoveAt(0);
            }
        }
        updateDisplay();
    }

    public void btnOK()
    {
        if (Common.frameCount < blockClickFrame) return;
        blockClickFrame = Common.frameCount + LeaveGap;
        Global.saveRecord(true);
        Common.PlaySound("sfxBack1");
        if (Exists(uiArcade.instance)) uiFade.fadeAndLoad(null, node);
        else uiFade.fadeAndLoad("uiArcade", node);
    }
}
