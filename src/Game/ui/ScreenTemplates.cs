namespace Strovia.Game.ui;

/// <summary>What lies over all screens: the curtain, the waiting sign and the popups.</summary>
public static class ScreenTemplates
{
    private const int PopupOrder = 500, LoadingOrder = 900, FadeOrder = 1000;

    public static void Register()
    {
        Templates.Register("uiFade", Fade);
        Templates.Register("uiLoading", Loading);
        Templates.Register("uiPopupCanvas", PopupCanvas);
        uiControlMapper.RegisterTemplate();
    }

    private static Node Fade()
    {
        var fade = new Node("uiFade");
        fade.Add(new Canvas { Order = FadeOrder, TakesAllInput = true });
        fade.Add(new Skin { Kind = SkinKind.Curtain, Color = Tones.Ink });
        fade.Add<Animator>();
        fade.Add<uiFade>();
        return fade;
    }

    private static Node Loading()
    {
        Kit kit = Kit.Screen("uiLoading", hasCanvasChild: false, LoadingOrder);
        kit.Root.Get<Canvas>().TakesAllInput = true;
        kit.Veil("veil", .35f);
        kit.Spinner("spinner", 640, 360, 46);
        return kit.Root;
    }

    private static Node PopupCanvas()
    {
        Kit kit = Kit.Screen("uiPopupCanvas", order: PopupOrder);
        kit.Root.Add<uiPopupCanvas>();
        PopupKinds.Build(kit);
        return kit.Root;
    }
}
