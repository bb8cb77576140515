namespace Strovia.Game.ui;

/// <summary>Shows the hint of a text field while nothing is written in it.</summary>
public sealed class FieldHint : Component
{
    public override void OnFrame() => node.Find("Text Area/Placeholder")?.Show(Get<TextField>().Value.Length == 0);
}
