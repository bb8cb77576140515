namespace Strovia.Game.ui;

/// <summary>Passes the selection on when its button was pressed, or can't be used any more.</summary>
public sealed class HLSelectNext : Component
{
    public Selectable? nextObj;

    public void SelectNext()
    {
        if (!Exists(nextObj)) return;
        Services.Log.Line("select next");
        Selection.Current = nextObj.node;
    }

    public override void OnFrame()
    {
        if (Selection.Current == node && Get<Button>() is { IsInteractable: false }) SelectNext();
    }
}
