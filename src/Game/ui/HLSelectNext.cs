namespace Strovia.Game.ui;

/// <summary>Moves the selection to the next control when its button was pressed or is disabled.</summary>
public sealed class HLSelectNext : Component
{
    public Selectable? nextObj;

    public void SelectNext()
    {
        if (!Exists(nextObj)) return;
        Services.Log.Info("select next");
        Selection.Current = nextObj.node;
    }

    public override void OnFrame()
    {
        if (Selection.Current == node && Get<Button>() is { IsUsable: false }) SelectNext();
    }
}
