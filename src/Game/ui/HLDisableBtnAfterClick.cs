namespace Strovia.Game.ui;

/// <summary>Its button works once.</summary>
public sealed class HLDisableBtnAfterClick : Component
{
    public Button? button;

    public override void OnStart()
    {
        button = Get<Button>();
        button.OnClick(DisableButton);
    }

    public void DisableButton() => button?.Interactable = false;
}
