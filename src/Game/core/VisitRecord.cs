namespace Strovia.Game.core;

/// <summary>A friend's server, and who the player is there. It ends when he goes home; what he owns never leaves his own server.</summary>
public sealed class VisitRecord : ServerRecord
{
    /// <summary>What the friend calls himself; empty when he hasn't said it.</summary>
    public string friendName = "";
    /// <summary>The account at home that has gone there.</summary>
    public string owner = "";
    /// <summary>Number, name and session there; empty until the player is signed in.</summary>
    public string uid = "", name = "", token = "";
    /// <summary>His rating there; -1 until the server has told it.</summary>
    public int rating = -1;
    public ChannelSocket? socket;
}
