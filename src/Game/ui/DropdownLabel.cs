namespace Strovia.Game.ui;

/// <summary>Writes the chosen option on a dropdown.</summary>
public sealed class DropdownLabel : Component
{
    public override void OnFrame() => node.SetText("Label", Get<Dropdown>().SelectedOption);
}
