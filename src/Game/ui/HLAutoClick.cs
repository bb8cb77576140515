namespace Strovia.Game.ui;

/// <summary>For buttons of a list that only show something: selecting one by keys or gamepad presses it, unless its item is already shown.</summary>
public sealed class HLAutoClick : Component
{
    /// <summary>Path of the button that was pressed last.</summary>
    public static string lastClickName = "";

    private string pathName = "";

    /// <summary>A list that opens again may show another item first.</summary>
    public override void OnCreate() => lastClickName = "";

    public override void OnStart()
    {
        for (Node? n = node; n != null; n = n.Parent) pathName = "/" + n.Name + pathName;
        Get<Button>().OnClick(() => lastClickName = pathName);
    }

    /// <summary>False when its item is already shown.</summary>
    public bool Click()
    {
        if (lastClickName == pathName) return false;
        Get<Button>().Click();
        return true;
    }
}
