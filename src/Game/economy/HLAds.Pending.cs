namespace Strovia.Game.economy;

public partial class HLAds : Component
{
    public static bool IsRewardedAdReady() => false;

    /// <summary>An advert is on its way.</summary>
    public static bool IsAdLoading { get; internal set; }

    public static void ShowPrivacyOptions() { }

    /// <summary>Adverts are as silent as the music.</summary>
    public static void Mute(bool isMuted) { }

    /// <summary>Without an advert the reward comes at once.</summary>
    public static void ShowRewardedAd(Action onRewardGranted) => onRewardGranted?.Invoke();
}
