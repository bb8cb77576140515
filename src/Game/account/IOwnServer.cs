using System.Text.Json.Nodes;

namespace Strovia.Game.account;

/// <summary>The server inside the game. Nobody but the player at this computer reaches it, until he lets his friends in.</summary>
public interface IOwnServer
{
    /// <summary>By which this game reaches it. Requests may be sent before it has started; they are answered then.</summary>
    string Address { get; }

    void Start();

    /// <summary>Friends can come in.</summary>
    bool IsOpen { get; }

    /// <summary>What they type for it, as short as it can be; empty while it is closed to them, or the computer is in no network.</summary>
    string Invitation { get; }

    /// <summary>What the player calls himself, for those who visit him; empty as long as he hasn't chosen it.</summary>
    string Host { set; }

    /// <summary>Who has a game on it, as a list of profiles without passwords.</summary>
    void FindPlayers(Action<JsonArray> done);

    /// <summary>This computer no longer knows the password of an account.</summary>
    /// <param name="done">Gets another, or an empty text.</param>
    void Renew(string uid, Action<string> done);

    /// <param name="done">Gets the term of what is in the way, or null.</param>
    void LetIn(Action<string?> done);

    /// <summary>Whoever is inside has to leave, and nobody else gets in.</summary>
    void Close(Action done);
}
