namespace Strovia.Game.match;

/// <summary>Which key or button lets go which charge. A sign for each way to play lies beside each charge; one of them is shown.</summary>
public partial class UIGame
{
    /// <param name="Node">Below "uiKey/p0".</param>
    /// <param name="Label">What it says; none on a sign that only turns.</param>
    private readonly record struct Hint(string Node, string Label, Rgba Colour, float Turn = 0);

    private const int SecondOrder = 2, SecondLayout = 2;

    private static readonly string[] signs =
        ["imgX", "imgY", "imgR", "btnX1", "btnX2", "btnY1", "btnY2", "btnA", "btnB", "btnZ3", "txtKeyX", "txtKeyY", "txtKeySuper"];

    private static readonly Hint keyX = Letter("txtKeyX"), keyY = Letter("txtKeyY"), keySuper = Letter("txtKeySuper"), shoulder = Letter("imgR");

    private static readonly Hint[] none = [];
    private static readonly Hint[][] sticks =
    [
        Pad(new("btnA", "A", Tones.Green), new("btnB", "B", Tones.Red)),
        Pad(new("btnA", "B", Tones.Red), new("btnB", "A", Tones.Green)),
    ];
    /// <summary>By order of the letters, then by layout.</summary>
    private static readonly Hint[][] pads =
    [
        Pad(new("btnX1", "Y", Tones.Cyan), new("btnY2", "B", Tones.Red)),
        Pad(new("btnX1", "X", Tones.Cyan), new("btnY2", "Y", Tones.Yellow)),
        Pad(new("btnX2", "A", Tones.Green), new("btnY1", "X", Tones.Yellow)),
        Pad(new("btnX2", "X", Tones.Yellow), new("btnY1", "Y", Tones.Cyan)),
    ];
    /// <summary>The same without letters: the upper of four buttons is lit, and the sign is turned.</summary>
    private static readonly Hint[][] neutralPads =
    [
        Pad(Turned("imgX", 0), Turned("imgY", -90)),
        Pad(Turned("imgX", 90), Turned("imgY", 0)),
        Pad(Turned("imgX", -90), Turned("imgY", 0)),
        Pad(Turned("imgX", 0), Turned("imgY", 90)),
    ];

    private static Hint Letter(string node) => new(node, null, default);
    private static Hint Turned(string node, float turn) => new(node, null, default, turn);
    private static Hint[] Pad(Hint x, Hint y) => [x, y, shoulder, keyX, keyY, keySuper];

    private Hint[] keyboard, shownHints;

    private void ShowKeyHints()
    {
        Hint[] hints = Hints();
        if (hints == shownHints) return;
        shownHints = hints;
        Node panel = hud.Find("uiKey/p0");
        foreach (string sign in signs) panel.Find(sign).Active = false;
        foreach (Hint hint in hints)
        {
            Node sign = panel.Find(hint.Node);
            sign.Active = true;
            sign.LocalEuler = new(0, 0, hint.Turn);
            if (hint.Label == null) continue;
            bool isKey = hint.Colour == Tones.White;
            Text label = sign.Find("txt").Get<Text>();
            (label.Value, label.Style, label.Color) = (hint.Label, isKey ? TextStyle.Plain : TextStyle.Label, isKey ? Tones.Ink : Tones.White);
            Skin cap = sign.Find("image").Get<Skin>();
            (cap.Color, cap.Radius, cap.Slant) = (hint.Colour, isKey ? 7 : 13, isKey ? Skin.CommonSlant : 0);
        }
    }

    private Hint[] Hints()
    {
        if (TouchCtrl.IsWanted) return none;
        if (!HolCtrlUI.IsGamepadsPressed(0))
            return keyboard ??= [new("btnX1", KeyMap.KeyOf("X"), Tones.White), new("btnY2", KeyMap.KeyOf("Y"), Tones.White), new("btnZ3", KeyMap.KeyOf("S"), Tones.White), keyX, keyY, keySuper];
        int order = Global.gamepadABXYBAYX == SecondOrder ? 1 : 0;
        if (Global.isArcadeStick(0)) return sticks[order];
        int layout = order * 2 + (Global.gamepadLayout == SecondLayout ? 1 : 0);
        return Global.isGamepadNeutral ? neutralPads[layout] : pads[layout];
    }
}
