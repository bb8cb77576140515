namespace Strovia.Engine;

/// <summary>Shows adverts that bring the player a reward. All answers come on the main thread.</summary>
public interface IAdNetwork
{
    /// <summary>False where there are no adverts at all: then nobody asks for one.</summary>
    bool HasAdverts { get; }
    string Name { get; }
    float Volume { set; }
    bool IsMuted { set; }
    void Configure(string maxContentRating, IReadOnlyList<string> testDevices);
    /// <summary>Answers whether adverts can be loaded.</summary>
    void Initialize(Action<bool> done);
    /// <summary>Whether the player allows personalised adverts. May throw.</summary>
    void SetConsent(bool isGiven);
    /// <summary>Answers with an advert, or with the reason why there is none.</summary>
    void Load(string adUnitId, Action<IRewardedAd?, string?> answer);
}

public interface IRewardedAd
{
    /// <summary>It was not shown yet and has not expired.</summary>
    bool CanShow { get; }
    string NetworkName { get; }
    void Show(AdCallbacks callbacks);
    void Destroy();
}

public sealed record AdCallbacks(Action Opened, Action Closed, Action<string> Failed, Action Clicked, Action Impression,
    Action<long, string> Paid, Action<double, string> Rewarded);

public sealed class NoAdverts : IAdNetwork
{
    public bool HasAdverts => false;
    public string Name => "NoAdverts";
    public float Volume { set { } }
    public bool IsMuted { set { } }
    public void Configure(string maxContentRating, IReadOnlyList<string> testDevices) { }
    public void Initialize(Action<bool> done) => done(true);
    public void SetConsent(bool isGiven) { }
    public void Load(string adUnitId, Action<IRewardedAd?, string?> answer) => answer(null, "There are no adverts.");
}

/// <summary>The system's advertising id of this device.</summary>
public interface IAdvertisingId
{
    /// <summary>Answers with the id, whether tracking is allowed, and an error if there is no id. False when it can't even ask.</summary>
    bool Request(Action<string, bool, string> answer);
}

public sealed class NoAdvertisingId : IAdvertisingId
{
    public bool Request(Action<string, bool, string> answer) => false;
}

/// <summary>Reports which advert a player came from (attribution).</summary>
public interface IAttribution
{
    string Name { get; }
    void Initialize(string key);
    void SetUser(string id);
    void EnableEventCache();
    void OptIn();
    void OptOut();
    void SetStore(string store);
    void Connect();
}

public sealed class NoAttribution : IAttribution
{
    public string Name => "NoAttribution";
    public void Initialize(string key) { }
    public void SetUser(string id) { }
    public void EnableEventCache() { }
    public void OptIn() { }
    public void OptOut() { }
    public void SetStore(string store) { }
    public void Connect() { }
}
