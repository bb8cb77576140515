using System.Collections;
using System.Globalization;

namespace Strovia.Game.economy;

/// <summary>
/// Where a fighter grows: two points for each level and each copy go into his four stats, up to caps of his type; for coins all
/// points come back, or levels are bought. Everything changes his record at once; closing the screen saves it.
/// </summary>
public sealed partial class uiPopupUpgrade : GameScreen
{
    private const int Stats = 4, ResetCost = Prices.ResetCoins, Gap = 25, HighestCap = 22, FirstBoostLevel = 10;
    private static readonly string[] statNames = ["Attack", "HP", "Magic", "Luck"], effectTerms = ["upgradeDamage", "upgradeHP", "upgradeMagic", "upgradeLuck"];

    /// <summary>Most points in attack, health, magic and luck, by fighter type, for three stars.</summary>
    private static readonly int[][] caps =
        [[0, 0, 0, 0], [20, 20, 19, 19], [22, 20, 16, 20], [17, 17, 20, 22], [22, 20, 17, 17], [20, 17, 19, 22], [22, 17, 19, 20], [22, 22, 22, 22]];

    public static uiPopupUpgrade instance => Open<uiPopupUpgrade>();
    /// <summary>The fighter to show; set before the screen is opened.</summary>
    public static ref string charID => ref Global.My.menus.upgradesOf;
    public static ref CharInfo charInfo => ref Global.My.menus.upgradesOfInfo;
    private int boostCost, targetLv;
    private Node asked;

    // ---- Points ----

    public static int GetStatMax(CharInfo info) => 2 * (info.lv + info.dupeCount);
    public static int GetStatUsed(CharInfo info) => info.stats.Sum();
    public static int GetStatLeft(CharInfo info) => GetStatMax(info) - GetStatUsed(info);
    public static int GetStatLeft() => GetStatLeft(charInfo);

    /// <summary>Stars raise or lower the caps of a type; none goes beyond 22.</summary>
    public static int CapOf(CharInfo info, int stat) =>
        Math.Min(HighestCap, caps[info.type][stat] + (Global.isCoop ? 3 : 3 * info.starCount - 9));

    // ---- Set-up ----

    protected override Node Area => node.Find("Canvas/iPhoneXScaling/uiPopupUpgrade");

    public override void OnStart()
    {
        SetUp();
    }

    private void SetUp()
    {
        if (Global.isArcade) charID = uiArcade.mySkinID;
        if (Exists(uiTeamSelectPVP.Instance)) uiTeamSelectPVP.Instance.node.Active = false;
        if (uiTeamSelect.charList is not { Count: > 0 }) uiTeamSelect.charList = Global.teamListGame[1];
        if (!Global.isStory) uiTeamSelect.doSort();
        charID = CharInfo.BaseName(string.IsNullOrEmpty(charID) ? "Shishima" : charID);
        charInfo = Global.getCharInfo(charID);
        Part("panelRight/char").Get<Figure>().Id = charID;
        Part("panelRight/btnNext").Show(!Global.isArcade);
        Part("panelRight/btnPrev").Show(!Global.isArcade);
        Node right = Part("panelRight");
        right.SetText("txtName", TextDB.GetDisplayName(charID).ToUpperInvariant());
        right.SetText("txtNickname", TextDB.GetSubtitle(charID));
        right.Find("stars").ShowOnly(charInfo.starCount + "star");
        right.Find("type").ShowOnly(Tones.TypeNames[charInfo.type]);
        ShowMoves();
        UpdateDisplay();
    }

    public override void OnDestroy()
    {
        if (Exists(uiTeamSelectPVP.Instance)) uiTeamSelectPVP.Instance.node.Active = true;
    }

    // ---- What is shown ----

    public override void OnReturn() => UpdateDisplay();

    public void UpdateDisplay()
    {
        int open = ItemSlots.OpenFor(charInfo), last = Global.getMaxCharLV(charInfo);
        Node left = Part("panelLeft"), right = Part("panelRight");
        ItemSlots.ShowLocks(right, charInfo, open);
        for (int i = 0; i < ItemSlots.Count; i++) ItemSlots.Show(right.Find("itemEquip" + i), charInfo.itemList[i]);
        left.Find("btnReset").Show(GetStatUsed(charInfo) > 0);
        left.Find("resetCost").Show(GetStatUsed(charInfo) > 0);
        left.SetText("txtStat", $"{GetStatLeft()}");
        for (int k = 0; k < Stats; k++) ShowStat(left, k);
        right.SetText("txtTotalHP", Kit.Number(Player.getMaxHP(charInfo, false, 1, "")));
        ShowBoost(right, last);
        bool isGrown = charInfo.lv >= last;
        right.Find("barXP").Get<Skin>().Value = isGrown ? 1 : charInfo.xp / Global.getMaxCharXP(charInfo);
        right.SetText("txtLevel", isGrown ? Kit.Say("Lv.{0} Max", charInfo.lv) : Kit.Say("Lv.{0}/{1}", charInfo.lv, last));
        Part("txtCoins/txt").Get<Text>().Value = Global.coins.ToString("0000", CultureInfo.InvariantCulture);
    }

    private static void ShowStat(Node left, int k)
    {
        Skin bar = left.Find("statbar" + k).Get<Skin>();
        int cap = CapOf(charInfo, k), value = charInfo.GetStat(k);
        (bar.Cap, bar.Filled, bar.WithItems) = (Math.Max(0, cap), charInfo.GetStatNoItem(k), value);
        float worth = k == 3 ? value == 0 ? 1.5f : 1.3f * value : value == 0 ? 3 : 3 * value;
        left.SetText("txt" + statNames[k], $"{Kit.Say(effectTerms[k])}{Kit.Number(worth)}%");
        left.Find("btnUpgrade" + k).Show(value < cap);
    }

    private void ShowBoost(Node right, int last)
    {
        targetLv = charInfo.lv < FirstBoostLevel ? FirstBoostLevel : last;
        boostCost = Global.getLvCost(charInfo, targetLv);
        right.Find("btnBoost").Show(boostCost > 0);
        right.Find("boostCost").Show(boostCost > 0);
        right.SetText("btnBoost/txtBoost", Kit.Say("Boost to L", targetLv));
        right.SetText("boostCost/txtPrice", $"{boostCost}");
    }


    // ---- Spending ----

    public void btnUpgrade(int statType)
    {
        if (GetStatLeft() <= 0 || charInfo.stats[statType] >= CapOf(charInfo, statType))
        {
            Common.PlaySound("sfxError1");
            return;
        }
        Common.PlaySound("sfxClick5");
        charInfo.stats[statType]++;
        Global.StampTime("MyCharRecords_Obj");
        UpdateDisplay();
    }

    public void btnReset()
    {
        if (!MayPress(Gap)) return;
        if (!Affords(ResetCost)) return;
        MakeRoom();
        uiPopup.ShowPopupReset(ResetCost, () => Pay(ResetCost, "useCoin:btnReset", static () => Array.Clear(charInfo.stats)), Return);
    }

    public void btnBoost()
    {
        if (!MayPress(Gap)) return;
        if (!Affords(boostCost)) return;
        MakeRoom();
        Common.PlaySound("sfxClick5");
        uiPopup.ShowPopupBoost("Boost Level", "Power your fighter instantly to lv.10", targetLv, boostCost,
            () => Pay(boostCost, "useCoin:btnBoost", () => (charInfo.lv, charInfo.xp) = (targetLv, 0)), Return);
    }

    private bool Affords(int cost)
    {
        if (Global.coins >= cost) return true;
        MakeRoom();
        Shortage.OfCoins(cost, Return);
        return false;
    }

    private void Pay(int cost, string what, Action change)
    {
        Global.LogAnalytics(what);
        Global.deductCoin(cost);
        Global.StampTime("MyCharRecords_Obj");
        change();
        Return();
    }

    /// <summary>A question lies where the fighter stands. The button that asked it may go with him, and gets the keys back with him.</summary>
    private void MakeRoom()
    {
        asked = Selection.Current;
        Part("panelRight").Show(false);
    }

    private void Return()
    {
        Part("panelRight").Show(true);
        UpdateDisplay();
        Selection.Current = asked;
    }

    // ---- Ways out ----

    public void btnPrevChar() => Step(-1);
    public void btnNextChar() => Step(1);

    private void Step(int by)
    {
        if (!MayPress(Gap)) return;
        Common.PlaySound("sfxClick1");
        List<string> list = uiTeamSelect.charList;
        if (list is not { Count: > 0 }) return;
        charID = list[(Math.Max(0, list.IndexOf(charID)) + list.Count + by) % list.Count];
        SetUp();
    }

    public void btnItems()
    {
        uiPopupItems.backTo = "uiPopupUpgrade";
        uiPopupItems.skinID = charID;
        Cover("uiPopupItems");
    }

    public void btnShop()
    {
        uiPopupShop.backTo = "uiPopupUpgrade";
        Leave("uiPopupShop");
    }

    public void btnClose()
    {
        if (!MayPress(Gap)) return;
        Common.PlaySound("sfxBack1");
        Global.saveRecord(true);
        if (Exists(uiArcade.instance))
        {
            uiFade.fadeAndLoad(null, null, node, null, null, uiArcade.canvas);
            return;
        }
        uiFade.fadeAndLoad(null, node);
        if (Exists(uiTeamSelect.Instance)) uiTeamSelect.Instance.updateDisplay();
        if (Exists(uiWin.Instance)) Global.Instance.StartRoutine(ShowAgain(uiWin.Instance, uiWin.Instance.UpdateDisplay));
        if (Exists(uiLose.Instance)) Global.Instance.StartRoutine(ShowAgain(uiLose.Instance, uiLose.Instance.UpdateDisplay));
    }

    private static IEnumerator ShowAgain(Component screen, Action update)
    {
        yield return Wait.Seconds(0.5);
        if (!Exists(screen)) yield break;
        screen.node.Active = true;
        update();
    }
}
