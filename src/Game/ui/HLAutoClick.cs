namespace Strovia.Game.ui;

/// <summary>Clicks its button when a direction is pressed on it: once, until another such button had its turn.</summary>
public sealed class HLAutoClick : Component
{
    public static string lastClickName = "";

    public string pathName;

    public override void OnStart() => pathName = "/" + node.Path;

    public override void OnFrame()
    {
        if (lastClickName == pathName || Selection.Current != node || !IsDirectionPressed()) return;
        lastClickName = pathName;
        Get<Button>()?.Click();
    }

    private static bool IsDirectionPressed()
    {
        for (int p = 0; p < HolCtrlUI.PlayerCount; p++)
            foreach (string direction in (ReadOnlySpan<string>)["UP", "DOWN", "LEFT", "RIGHT"])
                if (HolCtrlUI.RewairedPlayer_GetButtonDown(p, direction)) return true;
        return false;
    }
}
