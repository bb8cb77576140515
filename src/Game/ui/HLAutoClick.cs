namespace Strovia.Game.ui;

/// <summary>On the buttons of a list that only show something: keys and gamepad press them by going there, unless it is shown already.</summary>
public sealed class HLAutoClick : Component
{
    /// <summary>Path of the button that was pressed last.</summary>
    public static string lastClickName = "";

    private string pathName = "";

    /// <summary>A list that opens anew shows whatever it wants to.</summary>
    public override void OnCreate() => lastClickName = "";

    public override void OnStart()
    {
        for (Node? n = node; n != null; n = n.Parent) pathName = "/" + n.Name + pathName;
        Get<Button>().OnClick(() => lastClickName = pathName);
    }

    /// <summary>False when its thing is shown already.</summary>
    public bool Click()
    {
        if (lastClickName == pathName) return false;
        Get<Button>().Click();
        return true;
    }
}
