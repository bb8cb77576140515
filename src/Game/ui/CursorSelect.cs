namespace Strovia.Game.ui;

/// <summary>Gives a control a cursor of its own, which may be shared by many. It is there while keys or a gamepad have led to it.</summary>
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
