using System.Globalization;

namespace Strovia.Game.frontend;

/// <summary>Points for the arcade fighter: attack, health, magic and luck, thirty at the most in each.</summary>
public sealed class uiArcadeUpgrade : Component
{
    private const int ResetCost = 250, ResetGap = 25;
    private static readonly string[] statNames = ["Attack", "HP", "Magic", "Luck"], effectTerms = ["upgradeDamage", "upgradeHP", "upgradeMagic", "upgradeLuck"];
    private static readonly Rgba[] colours = [Tones.Go, Tones.Green, Tones.Magic, Tones.Yellow];

    public static uiArcadeUpgrade instance;
    public static string charID = "";
    public static CharInfo charInfo;
    private int blockClickFrame;

    public static int GetStatUsed() => uiArcade.stats.Sum();
    public static int GetStatLeft() => (int)MathF.Ceiling(uiArcade.GetStatsTotalEffective()) - GetStatUsed();

    public static Node Build()
    {
        Kit screen = Kit.Screen("uiArcadeUpgrade", order: 200);
        var upgrade = screen.Root.Add<uiArcadeUpgrade>();
        screen.Backdrop(Tones.Yes, 1000, 300);
        screen.BackButton(upgrade.btnClose, "btnClose");
        screen.Headline();
        Kit popup = screen.Group("uiPopupUpgrade");
        Kit left = popup.Panel("panelLeft", 40, 104, 850, 560);
        left.Text("txtStatLabel", 80, 160, 300, 24, colour: Tones.Hint);
        left.Text("txtStat", 360, 162, 200, 36, text: "");
        left.Text("txtTotalHP", 560, 160, 200, 22, colour: Tones.Hint, text: "");
        for (int k = 0; k < 4; k++) Row(left, upgrade, k, 190 + k * 94);
        left.Button("btnReset", 80, 580, 330, 58, upgrade.btnReset, size: 21, icon: "back", text: Kit.Say("uiPopupUpgrade/btnReset"));
        Kit right = popup.Panel("panelRight", 920, 104, 320, 560);
        for (int i = 0; i < ItemSlots.Count; i++) Slot(right, upgrade, i, 140 + i * 150);
        PopupKinds.Build(screen);
        return screen.Root;
    }

    private static void Row(Kit left, uiArcadeUpgrade upgrade, int k, float y)
    {
        left.Text("txtLabel" + k, 80, y + 32, 150, 24, text: Kit.Say($"uiPopupUpgrade/btnUpgrade{k}"));
        left.Cells("statbar" + k, 216, y + 10, 480, 34, uiArcade.MostPerStat, uiArcade.MostPerStat, 0, 0, colours[k]);
        left.Text("txtStat" + k, 746, y + 36, 60, 28, Align.Right, text: "");
        left.Text("txt" + statNames[k], 216, y + 68, 560, 18, style: TextStyle.Body, colour: Tones.Hint, text: "");
        Button more = left.IconButton("btnUpgrade" + k, 774, y + 4, 72, 52, "plus", () => upgrade.btnUpgrade(k), Tones.Yes);
        if (k == 0) more.node.Add<HLSetFocus>();
    }

    private static void Slot(Kit right, uiArcadeUpgrade upgrade, int i, float y) =>
        ItemSlots.Build(right, "itemEquip" + i, 1014, y, 130, upgrade.btnItems).Icon("empty", "plus", 1079, y + 62, 24, Tones.OffText);

    private Node Part(string path) => node.Find("Canvas/iPhoneXScaling/uiPopupUpgrade/" + path);

    public override void OnStart()
    {
        instance = this;
        charID = CharInfo.BaseName(uiArcade.mySkinID);
        charInfo = Global.getCharInfo(charID);
        UpdateDisplay();
    }

    public void UpdateDisplay()
    {
        for (int i = 0; i < ItemSlots.Count; i++)
        {
            ItemSlots.Show(Part($"panelRight/itemEquip{i}"), uiArcade.itemList[i]);
            Part($"panelRight/itemEquip{i}/empty").Show(uiArcade.itemList[i] == null);
        }
        Node left = Part("panelLeft");
        left.Find("btnReset").Show(GetStatUsed() > 0);
        left.SetText("txtStat", $"{GetStatLeft()}/{uiArcade.maxStatsTotal}");
        left.SetText("txtTotalHP", $"(HP {Number(Player.getMaxHP(charInfo, false, 1, ""))})");
        for (int k = 0; k < 4; k++)
        {
            Skin bar = left.Find("statbar" + k).Get<Skin>();
            (bar.Filled, bar.WithItems) = ((int)uiArcade.GetStatNoItem(k), (int)uiArcade.GetStat(k));
            left.SetText("txtStat" + k, Number(uiArcade.GetStat(k)));
            left.Find("btnUpgrade" + k).Show(uiArcade.stats[k] < uiArcade.MostPerStat);
            float effect = uiArcade.GetStat(k) == 0 ? 3 : 2 * uiArcade.GetStat(k);
            left.SetText("txt" + statNames[k], $"{Kit.Say(effectTerms[k])}{Number(k == 3 ? effect / 2 : effect)}%");
        }
    }

    private static string Number(float value) => value.ToString(CultureInfo.InvariantCulture);

    public void btnUpgrade(int statType)
    {
        if (GetStatLeft() <= 0) Common.PlaySound("sfxError1");
        else if (uiArcade.stats[statType] < uiArcade.MostPerStat)
        {
            Common.PlaySound("sfxClick5");
            uiArcade.stats[statType]++;
            Global.StampTime("MyCharRecords_Obj");
            UpdateDisplay();
        }
    }

    public void btnReset()
    {
        if (Common.frameCount < blockClickFrame) return;
        blockClickFrame = Common.frameCount + ResetGap;
        Part("panelRight").Show(false);
        if (Global.coins >= ResetCost) uiPopup.ShowPopupReset(ResetCost, Reset, Return);
        else
        {
            Common.PlaySound("sfxError1");
            uiPopup.ShowPopupCoins(() => { HLGetServerWalletInfo.btnCoins(); Return(); }, Return);
        }
    }

    private void Reset()
    {
        Global.LogAnalytics("useCoin:btnReset");
        Global.deductCoin(ResetCost);
        Global.StampTime("MyCharRecords_Obj");
        Array.Clear(uiArcade.stats);
        Return();
    }

    private void Return()
    {
        Part("panelRight").Show(true);
        UpdateDisplay();
    }

    public void btnItems()
    {
        Common.PlaySound("sfxClick1");
        uiPopupItems.backTo = "uiPopupUpgrade";
        uiPopupItems.skinID = charID;
        uiFade.fadeAndLoad("uiPopupItems", null);
    }

    public void btnClose()
    {
        Common.PlaySound("sfxBack1");
        Global.saveRecord(true);
        if (Exists(uiArcade.instance)) uiArcade.instance.UpdateDisplay();
        uiFade.fadeAndLoad(null, null, node, null, null, uiArcade.canvas);
    }
}
