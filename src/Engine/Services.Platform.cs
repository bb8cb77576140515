namespace Strovia.Engine;

/// <summary>The player's account with the platform that the game came from, and the files that it keeps for him.</summary>
public interface IPlatformAccount
{
    /// <summary>False where the platform knows no players.</summary>
    bool Exists { get; }
    string PlayerId { get; }
    string PlayerName { get; }
    /// <summary>Answers null when the player is known, else why not.</summary>
    void SignIn(bool mayAsk, Action<string?> done);
    /// <summary>A code with which the game's server can ask the platform who this is; empty when there is none.</summary>
    void RequestServerCode(Action<string> done);
    /// <summary>Answers null when there is no such file.</summary>
    void Read(string file, Action<string?> done);
    void Write(string file, string content, string description, Action<bool> done);
}

/// <summary>Gives files of the game to whomever the player chooses.</summary>
public interface IShare
{
    /// <param name="file">Its whole path.</param>
    /// <param name="type">Kind of the file, such as "image/*".</param>
    bool File(string file, string type, string message, string title);
}

public sealed class NoShare : IShare
{
    public bool File(string file, string type, string message, string title) => false;
}

public sealed class NoPlatformAccount : IPlatformAccount
{
    public bool Exists => false;
    public string PlayerId => "";
    public string PlayerName => "";
    public void SignIn(bool mayAsk, Action<string?> done) => done("NoPlatform");
    public void RequestServerCode(Action<string> done) => done("");
    public void Read(string file, Action<string?> done) => done(null);
    public void Write(string file, string content, string description, Action<bool> done) => done(false);
}

/// <summary>Shows the player's friends on the platform what he has achieved.</summary>
public interface IAchievements
{
    /// <summary>Answers false when the platform doesn't take it.</summary>
    void Report(string id, float percent, Action<bool> done);
}

public sealed class NoAchievements : IAchievements
{
    public void Report(string id, float percent, Action<bool> done) => done(false);
}
