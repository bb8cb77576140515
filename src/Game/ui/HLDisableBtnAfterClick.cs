namespace Strovia.Game.ui;

/// <summary>Lets its button work once.</summary>
public sealed class HLDisableBtnAfterClick : Component
{
    public Button button;

    public override void OnStart()
    {
        button = Get<Button>();
        button?.OnClick(DisableButton);
    }

    public void DisableButton()
    {
        if (Exists(button)) button.Interactable = false;
    }
}
