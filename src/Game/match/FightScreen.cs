namespace Strovia.Game.match;

/// <summary>The template "uiGame": the node that carries a running match.</summary>
public static class FightScreen
{
    public static void RegisterTemplate() => Templates.Register("uiGame", Build);

    private static Node Build()
    {
        var screen = new Node("uiGame");
        screen.Add<uiFrameManager>();
        screen.Add<UIGame>();
        GameCamera.Build(screen);
        return screen;
    }
}
