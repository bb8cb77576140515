namespace Strovia.Game.frontend;

/// <summary>Both fighters of the next stage face each other for six seconds; then the fight begins, and the run is locked.</summary>
public sealed class uiVSArcade : Component
{
    public int stateFrame, endFrame = 300;

    public static Node Build()
    {
        Kit screen = Kit.Screen("uiVSArcade");
        screen.Root.Add<uiVSArcade>();
        Kit panel = screen.Group("vsPanelArcade");
        Half(panel, "left", "picL", "txtNameL", 250, isRight: false);
        Half(panel, "right", "picR", "txtNameR", 1030, isRight: true);
        panel.Image("spark", 520, 236, 240, 240, "screens", "spark");
        panel.Giant("txtVS", 640, 404, 220, 120, Kit.Say("uiVSArcade/txtVS"));
        panel.Tag("txtRivalHeader", 640, 530, 340, 60, Tones.Red);
        panel.TextBox("txtMap", 340, 606, 600, 72, 34, style: TextStyle.Headline, text: "");
        return screen.Root;
    }

    private static void Half(Kit panel, string side, string picture, string name, float middle, bool isRight)
    {
        Kit half = panel.Side(side, isRight);
        half.Portrait(picture, middle - 170, 150, 340, 340, slant: .05f).node.LocalScale = new(isRight ? -1 : 1, 1, 1);
        panel.Tag(name, middle, 506, 380, 66, Tones.Navy, "");
    }

    public override void OnStart()
    {
        Common.StopMusic();
        bool isRival = Global.arcadeStageID == uiArcade.RivalStage;
        string rival = isRival ? TextDB.GetRivalText(uiArcade.mySkinID) : "", opponent = uiArcade.enemyList[Global.arcadeStageID];
        if (isRival) Common.PlaySound("announcerRival" + Common.Rnd(2));
        Node panel = node.Find("Canvas/iPhoneXScaling/vsPanelArcade");
        Show(panel, "txtNameL", "left", "left/picL", uiArcade.mySkinID);
        Show(panel, "txtNameR", "right", "right/picR", opponent);
        panel.Find("txtRivalHeader").Show(rival != "");
        panel.Find("txtRivalHeaderTag").Show(rival != "");
        panel.SetText("txtMap", (rival != "" ? rival : TextDB.GetMapName(Global.currentStageInfo?.mapID ?? 0)).ToUpperInvariant());
    }

    private static void Show(Node panel, string name, string side, string picture, string fighter)
    {
        panel.SetText(name, TextDB.GetDisplayName(fighter));
        panel.Find(picture).Get<Image>().Sprite = Global.GetPortrait(fighter);
        int type = new CharInfo(fighter, false).type;
        panel.Find(picture).Get<Skin>().Color = Tones.OfType(type);
        panel.Find($"{side}/{Tones.TypeNames[type]}").Show(true);
    }

    public override void OnStep()
    {
        if (++stateFrame != endFrame) return;
        uiArcade.Lock(true);
        uiFade.fadeAndLoad("uiGame", "stage" + Global.currentStageInfo.mapID, node, null, null, null);
    }
}
