namespace Strovia.Game.frontend;

public sealed partial class uiVS
{
    private const int Places = 8, NamedOpponents = 3;
    private const float Middle = 640, Width = 1280, LastBadge = 512, BadgeStep = 34, HalfSlant = 80;
    private const float StandardHeight = 3, TemplateScale = .65f;

    /// <summary>Where the members of a team stand on the left door, and how tall; the captain in front. The right one is its mirror image.</summary>
    private static readonly (float X, float Y, float Size)[] places =
        [(428, 592, 400), (122, 566, 300), (246, 516, 296), (556, 540, 270), (40, 486, 250), (334, 470, 240), (170, 448, 226), (470, 448, 226)];

    public static Node Build()
    {
        Kit kit = Kit.Screen("uiVS", Layer.Over);
        kit.Root.Add<uiVS>();
        VersusDoors.BuildSet(kit);
        Kit panel = kit.Group("vsPanel");
        BuildTeam(panel, "charRight", isRight: true);
        BuildTeam(panel, "charLeft", isRight: false);
        BuildDoor(panel.Group("doorRight"), isRight: true);
        BuildDoor(panel.Group("doorLeft"), isRight: false);
        VersusDoors.BuildStar(panel);
        Kit rule = panel.Top.Group("rule");
        rule.Panel("plate", 376, 14, 528, 78, slant: Skin.CommonSlant, radius: 12, drop: 6);
        rule.Text("txtRule", Middle, 53, 480, 31, Align.Center, TextStyle.Button, text: "");
        rule.Text("txtLine", Middle, 78, 490, 18, Align.Center, TextStyle.Body, Tones.Yellow, "");
        EvalBar.Build(rule, 636, 104, 480, hasFaces: false);
        Kit.KeepFree(rule.Left.Tag("live", 78, 20, 120, 44, Tones.Red, Kit.Say("live")), 18, 0);
        rule.Left.Mark("lamp", 42, 42, 5.5f, icon: "", colour: Tones.White);
        panel.Node.Add(new Animator()).Play("close", 2.2f);
        panel.Node.Add<VersusDoors>();
        return kit.Root;
    }

    private static void BuildTeam(Kit panel, string name, bool isRight)
    {
        Node team = panel.Group(name).Node;
        team.Add(new Troupe { Number = isRight ? 1 : 0 });
        for (int i = Places - 1; i >= 0; i--)
        {
            (float x, float y, float size) = places[i];
            float scale = size / StandardHeight / TemplateScale, right = x - Middle;
            int side = isRight ? -1 : 1;
            new Node("pos" + i, team) { LocalPosition = new(side * right, Layout.Reference.y / 2 - y), LocalScale = new(side * scale, scale, 1) };
        }
        foreach (Node place in team.Children.OrderByDescending(p => p.LocalPosition.y).ToArray()) place.SetSiblingIndex(Places);
    }

    /// <summary>Up to the edge of the window behind him and to the bar above him.</summary>
    private static FigureRoom RoomAt(int member)
    {
        const float Edge = 8, Bar = 126;
        (float x, float y, float size) = places[member];
        float unit = size / StandardHeight / TemplateScale;
        return new() { Left = (Edge - x) / unit, Right = Width / unit, Height = (y - Bar) / unit };
    }

    private static void BuildDoor(Kit door, bool isRight)
    {
        door.Panel("band", isRight ? 692 : -330, 580, isRight ? 940 : 900, 96, slant: Skin.CommonSlant, radius: 12, drop: 8);
        (float edge, Align align) = isRight ? (Width - 38, Align.Right) : (40, Align.Left);
        door.Text("txtName", edge, 630, 480, 33, align, TextStyle.Button, text: "");
        door.Text(isRight ? "txtStage" : "txtTeam", edge, 662, 300, 19, align, colour: Tones.Yellow, text: "");
        for (int i = 0; i < Places; i++)
            door.TypeBadge("type" + i, 1, (isRight ? 752 : LastBadge) + i * BadgeStep, 656, 14).node.Active = false;
    }
}
