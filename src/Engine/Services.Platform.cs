namespace Strovia.Engine;

/// <summary>The player's account with the platform that the game came from, and the files that it keeps for him.</summary>
public interface IPlatformAccount
{
    /// <summary>False where the platform knows no players.</summary>
    bool IsAvailable { get; }
    string PlayerId { get; }
    string PlayerName { get; }
    /// <summary>Answers null on success, else the reason.</summary>
    void SignIn(bool isInteractive, Action<string?> done);
    /// <summary>An authorisation code with which the game's server can ask the platform who the player is; empty when there is none.</summary>
    void RequestAuthCode(Action<string> done);
    /// <summary>Answers null when there is no such file.</summary>
    void ReadFile(string file, Action<string?> done);
    void WriteFile(string file, string content, string description, Action<bool> done);
}

/// <summary>The system's dialog for sharing files.</summary>
public interface IShare
{
    /// <param name="file">Full path.</param>
    /// <param name="mimeType">Such as "image/*".</param>
    bool ShareFile(string file, string mimeType, string message, string title);
}

public sealed class NoShare : IShare
{
    public bool ShareFile(string file, string mimeType, string message, string title) => false;
}

public sealed class NoPlatformAccount : IPlatformAccount
{
    public bool IsAvailable => false;
    public string PlayerId => "";
    public string PlayerName => "";
    public void SignIn(bool isInteractive, Action<string?> done) => done("NoPlatform");
    public void RequestAuthCode(Action<string> done) => done("");
    public void ReadFile(string file, Action<string?> done) => done(null);
    public void WriteFile(string file, string content, string description, Action<bool> done) => done(false);
}

/// <summary>Reports achievements to the platform, which shows them to the player's friends.</summary>
public interface IAchievements
{
    /// <summary>Answers false when the platform doesn't take it.</summary>
    void Report(string id, float percent, Action<bool> done);
}

public sealed class NoAchievements : IAchievements
{
    public void Report(string id, float percent, Action<bool> done) => done(false);
}
