namespace Strovia.Game.economy;

/// <summary>Connects to the attribution service at the start and after every pause, and opts in or out as the player has consented.</summary>
public sealed class TenjinManager : Component
{
    private const string StoreName = "googleplay";

    public static TenjinManager? Instance { get; private set; }

    /// <summary>SDK keys of the two builds for phones. Only the one for Android is used.</summary>
    public string sdkKeyAndroid = ServiceIds.Of("attribution.android"), sdkKeyIOS = ServiceIds.Of("attribution.ios");

    public override void OnCreate()
    {
        if (Exists(Instance) && Instance != this) Destroy(node);
        else Instance = this;
    }

    public override void OnStart()
    {
        if (Instance == this) TenjinConnect();
    }

    public override void OnMinimizedChanged(bool isMinimized)
    {
        if (!isMinimized && Instance == this) TenjinConnect();
    }

    public void TenjinConnect()
    {
        IAttribution service = Services.Attribution;
        if (string.IsNullOrEmpty(sdkKeyAndroid))
        {
            Services.Log.Info($"[{service.Name}] SDK_KEY not configured — skipping connect");
            return;
        }
        service.Initialize(sdkKeyAndroid);
        if (HLAuth.uid() != "") service.SetUser(HLAuth.uid());
        service.EnableEventCache();
        bool hasConsent = HasUserConsent();
        Services.Log.Info($"[{service.Name}] GDPR consent: {hasConsent} → {(hasConsent ? "OptIn" : "OptOut")}");
        if (hasConsent) service.OptIn();
        else service.OptOut();
        service.SetStore(StoreName);
        service.Connect();
    }

    public static bool HasUserConsent()
    {
        IConsent consent = Services.Consent;
        string serviceName = Services.Attribution.Name;
        try
        {
            ConsentStatus status = consent.Status;
            bool isGranted = consent.CanRequestAds;
            Services.Log.Info($"[{serviceName}] {consent.Name} ConsentStatus={status} CanRequestAds={isGranted}");
            return isGranted;
        }
        catch (Exception)
        {
            Services.Log.Info($"[{serviceName}] {consent.Name} consent API unavailable — defaulting to opt-in");
            return true;
        }
    }
}
