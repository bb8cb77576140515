namespace Strovia.Game.frontend;

/// <summary>The question whether the player likes the game, where it stands alone and not in a layer of popups.</summary>
public sealed class uiPopupRate : Component
{
    public void btnYes()
    {
        uiTitle.btnRateYes();
        Destroy(node);
    }

    public void btnNo() => Destroy(node);
}
