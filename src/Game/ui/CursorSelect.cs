namespace Strovia.Game.ui;

/// <summary>Gives a control a cursor of its own in place of the shared one.</summary>
public sealed class CursorSelect : Component
{
    /// <summary>The cursors of all such controls; only that of the selected one is shown.</summary>
    public static readonly List<Node> cursorObjs = [];

    public Node cursorObj;

    public override void OnStart()
    {
        if (!Exists(cursorObj)) return;
        cursorObj.Active = false;
        if (!cursorObjs.Contains(cursorObj)) cursorObjs.Add(cursorObj);
    }

    internal void Place(bool isShown)
    {
        cursorObjs.RemoveAll(static c => !Exists(c));
        foreach (Node other in cursorObjs)
            if (other != cursorObj) other.Active = false;
        if (!Exists(cursorObj))
        {
            Services.Log.Line("CursorSelect cursor not set warning. please set a cursor or remove CursorSelect script");
            return;
        }
        cursorObj.Position = node.Position;
        cursorObj.Active = isShown;
    }
}
