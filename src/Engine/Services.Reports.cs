namespace Strovia.Engine;

/// <summary>Analytics: counts what players do. Values are whole numbers, floats and texts.</summary>
public interface IAnalytics
{
    void SetUser(string id);
    void Track(string name, IReadOnlyDictionary<string, object> data);
    void Flush();
}

/// <summary>Sends crashes to the developers.</summary>
public interface ICrashReports
{
    /// <summary>Answers null when reports can be sent, else why not.</summary>
    void CheckAvailability(Action<string?> answer);
    void StartCollecting(string userId);
    void Report(Exception exception);
}

/// <summary>A notification that invites the player back, shown by the system while the game isn't running.</summary>
public sealed record Reminder(string Title, string Text, TimeSpan Delay, string SmallIcon, string LargeIcon, string Data);

public interface IReminders
{
    void AskPermission(Action<string> refused);
    void Schedule(Reminder reminder);
    void CancelAll();
}

/// <summary>Asks the player to rate the game in the shop that it came from.</summary>
public interface IReview
{
    /// <summary>Answers false when it can't ask.</summary>
    void Ask(Action<bool> answer);
}

public sealed class NoReview : IReview
{
    public void Ask(Action<bool> answer) => answer(false);
}

public enum ConsentStatus { Unknown, NotRequired, Required, Obtained }

/// <param name="TestDevices">Devices on which the question always comes.</param>
public sealed record ConsentRequest(bool IsUnderAge, IReadOnlyList<string> TestDevices);

/// <summary>Asks for consent to the use of personal data, where the law requires it. Answers come on the main thread.</summary>
public interface IConsent
{
    string Name { get; }
    ConsentStatus Status { get; }
    bool CanRequestAds { get; }
    /// <summary>Finds out whether the player must be asked. Answers null, or what went wrong.</summary>
    void UpdateStatus(ConsentRequest request, Action<string?> done);
    void ShowFormIfRequired(Action<string?> closed);
    /// <summary>The player must be able to change the decision, so the settings need a button for it.</summary>
    bool HasPrivacyOptions { get; }
    /// <summary>Answers null when the form was closed, else why it couldn't be shown.</summary>
    void ShowPrivacyOptions(Action<string?> closed);
}

/// <summary>Nothing is collected, so there is nothing to ask.</summary>
public sealed class NoConsent : IConsent
{
    public string Name => "NoConsent";
    public ConsentStatus Status => ConsentStatus.NotRequired;
    public bool CanRequestAds => true;
    public void UpdateStatus(ConsentRequest request, Action<string?> done) => done(null);
    public void ShowFormIfRequired(Action<string?> closed) => closed(null);
    public bool HasPrivacyOptions => false;
    public void ShowPrivacyOptions(Action<string?> closed) => closed(null);
}

public sealed class NoAnalytics : IAnalytics
{
    public void SetUser(string id) { }
    public void Track(string name, IReadOnlyDictionary<string, object> data) { }
    public void Flush() { }
}

/// <summary>Crashes stay on this machine, in the log.</summary>
public sealed class LoggedCrashes : ICrashReports
{
    public void CheckAvailability(Action<string?> answer) => answer(null);
    public void StartCollecting(string userId) { }
    public void Report(Exception exception) => Services.Log.Error(exception.ToString());
}

public sealed class NoReminders : IReminders
{
    public void AskPermission(Action<string> refused) { }
    public void Schedule(Reminder reminder) { }
    public void CancelAll() { }
}
