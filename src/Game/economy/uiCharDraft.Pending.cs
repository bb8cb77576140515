namespace Strovia.Game.economy;

public partial class uiCharDraft : Component
{
    public static string draftCharID = "", backTo;
    public static bool drafted;

    public static Node Build()
    {
        Kit kit = Kit.Screen("uiCharDraft");
        kit.Root.Add<uiCharDraft>();
        kit.Backdrop(Tones.Magic, 640, 300);
        kit.Giant("txtName", 640, 120, 1000, 92, TextDB.GetDisplayName(draftCharID));
        kit.Fighter("fighter", draftCharID, "win", 640, 560, 400, speed: .33f);
        kit.Button("btnBack", 490, 600, 300, 84, () => uiFade.fadeAndLoad(backTo, kit.Root), Tones.Yes, "Next", 40).node.Add<HLSetFocus>();
        return kit.Root;
    }

    public override void OnStart() => drafted = false;
}
