namespace Strovia.Game.ui;

/// <summary>Gives a control its own cursor, which others may share. It is visible while keys or a gamepad have selected the control.</summary>
public sealed class CursorSelect : Component
{
    public static readonly List<Node> cursorObjs = [];

    public Node? cursorObj;

    public override void OnStart()
    {
        if (cursorObj == null) return;
        cursorObj.Active = false;
        if (!cursorObjs.Contains(cursorObj)) cursorObjs.Add(cursorObj);
    }
}
