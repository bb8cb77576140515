namespace Strovia.Game.economy;

/// <summary>Disables its button while no advert is ready.</summary>
public sealed class isRewardAdsReady : Component
{
    public Button? button;
    /// <summary>For a button that does something without an advert too.</summary>
    public bool DoNotSetInteractable;

    public override void OnStart() => button = Get<Button>();

    public override void OnFrame()
    {
        if (!DoNotSetInteractable && Exists(button)) button.Interactable = HLAds.IsRewardedAdReady();
    }
}
