namespace Strovia.Game.ui;

/// <summary>A tooltip for a control that shows only a picture. It stands in a line beside it, which several controls can share.</summary>
public sealed class HoverHint : Component
{
    public required Text Line;
    public required string Hint;
    private string usualText = "";

    public override void OnStart() => usualText = Line.Value;

    public override void OnFrame()
    {
        if (Selection.IsVisible ? Selection.Current == node : Pointer.HoveredControl?.node == node) Line.Value = Hint;
        else OnDisable();
    }

    public override void OnDisable()
    {
        if (Line.Value == Hint) Line.Value = usualText;
    }
}
