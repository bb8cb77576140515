namespace Strovia.Game.frontend;

public sealed partial class uiTeamStart
{
    private const float Floor = 394, CardsY = 519;

    public static Node Build()
    {
        Kit kit = Kit.Screen("uiTeamStart");
        uiTeamStart screen = kit.Root.Add<uiTeamStart>();
        kit.Set("stage");
        var pointer = kit.Place("btnBG", 100, 90, 1080, 330).Add<PointerArea>();
        pointer.Down += screen.btnBGDn;
        pointer.Drag += (_, moved) => screen.btnBGDrag(moved);
        pointer.Up += _ => screen.btnBGUp();
        Kit discs = kit.Group("discs");
        discs.Image("disc", 640 - 88, Floor - 28, 176, 56, Kit.StudioSheet, "disc").node.Active = false;
        discs.Image("first", 640 - 98, Floor - 31, 196, 62, Kit.StudioSheet, "discFirst").node.Active = false;
        BuildWorld(kit);
        kit.Tag("txtBench", 640, 286, 300, 42, Tones.Navy, "");
        Kit card = TeamCard.Build(kit.Group("charInfoAll"), 640, CardsY);
        card.Icon("captain", "crown", 640 + 46, CardsY - 4, 22, Tones.Yellow);
        BuildAccount(kit.Left);
        TeamRule.BuildWords(kit.Right.Top, 1000, 16);
        TeamRule.Build(kit.Right.Top, 994, 126);
        EvalBar.Build(kit.Top, 640, 26, 280, hasFaces: true);
        Kit hint = kit.Group("uiHintNavigate").Group("btnHint");
        hint.Text("mobile", 640, 625, 620, 19, Align.Center, TextStyle.Body, Tones.Hint);
        kit.BackButton(screen.btnBack);
        kit.Button("btnPractice", 322, 640, 190, 60, screen.btnPractice, size: 23, icon: "fist");
        kit.Button("btnTeam", 524, 640, 216, 60, screen.btnTeam, Tones.Info, size: 23, icon: "people");
        kit.Button("btnDraft", 752, 640, 216, 60, screen.btnDraft, Tones.Magic, size: 23, icon: "plus");
        kit.Right.Button("btnStart", 984, 616, 276, 88, screen.btnStart, Tones.Go, size: 42, icon: "fist");
        return kit.Root;
    }

    private static void BuildWorld(Kit kit)
    {
        Node world = kit.World(640, Floor);
        new Node("chars", world);
        var arrow = new Node("cursorArrow", world) { LocalScale = new(1 / WorldLayer.UnitsPerMeter, 1 / WorldLayer.UnitsPerMeter, 1) };
        arrow.Add(new Rect { Size = new(34, 24) });
        arrow.Add(new Image { BlocksPointer = false });
        arrow.Add(new Skin { Kind = SkinKind.Pointer, Color = Tones.Green });
    }

    private static void BuildAccount(Kit edge)
    {
        Kit account = edge.Panel("accountLevel", 20, 612, 286, 92, slant: .06f, radius: 14, line: 5, drop: 6);
        account.Text("txtLevelLabel", 44, 644, 74, 23, text: Kit.Say("Level"));
        account.Text("txtLevel", 124, 644, 40, 23, colour: Tones.Yellow, text: "");
        account.Meter("bgFill", 166, 624, 122, 22, 0, Tones.Yellow);
        account.Text("txtPercent", 227, 642, 90, 18, Align.Center, text: "");
        account.Icon("imageStar", "star", 52, 675, 12, Tones.Yellow);
        account.Text("txtNext", 72, 682, 172, 18, style: TextStyle.Body, colour: Tones.Hint);
        account.Text("txtLvl", 250, 682, 34, 20, colour: Tones.Yellow, text: "");
    }
}
