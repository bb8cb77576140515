namespace Strovia.Game.economy;

/// <summary>The advert network that is asked first. An advert that was shown is kept until the next one is loaded.</summary>
public sealed class RewardedAdController : AdController
{
    private const double MicrosPerUnit = 1_000_000;

    public static RewardedAdController? Instance;
    public static event Action? OnLoadFailed;

    protected override IAdNetwork Network => Services.Adverts;
    public override bool IsReady => _rewardedAd is { CanShow: true };

    public override void OnCreate()
    {
        Instance = this;
        _adUnitId = ServiceIds.Of("adverts.unit");
    }

    public override void OnDestroy()
    {
        base.OnDestroy();
        if (Instance == this) Instance = null;
    }

    protected override void LogLoaded(IRewardedAd ad) => Services.Log.Info("HLAds RewardedAd loaded: " + ad.NetworkName);

    protected override void OnAdLoadFailed(string? error)
    {
        Services.Log.Error("HLAds RewardedAd load failed: " + (error ?? "null ad"));
        base.OnAdLoadFailed(error);
    }

    protected override void RequestFallbackAd() => OnLoadFailed?.Invoke();

    protected override AdCallbacks RegisterEventHandlers() => new(OnOpened, OnClosed, OnShowFailed, () => LogMessage("clicked."),
        () => LogMessage("impression recorded."), OnPaid, OnRewarded);

    private void OnOpened()
    {
        LogMessage("full screen opened.");
        Common.StopMusic();
    }

    private void OnClosed()
    {
        if (!IsActive) return;
        LogMessage("full screen closed.");
        Common.ResumeMusic();
        LoadAd();
    }

    private void OnShowFailed(string error)
    {
        if (!IsActive) return;
        Services.Log.Error($"HLAds {Network.Name} full screen failed: {error}");
        LoadAd();
    }

    private void OnPaid(long micros, string currency)
    {
        LogMessage(FormattableString.Invariant($"paid ${micros / MicrosPerUnit:F6} ({micros} micros {currency})."));
        Global.LogAnalytics(FormattableString.Invariant($"Rewarded ad paid ${micros / MicrosPerUnit:F4} {currency}."));
    }
}
