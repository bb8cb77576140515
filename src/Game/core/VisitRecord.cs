namespace Strovia.Game.core;

/// <summary>A friend's server that the player visits, and the player's account there. What the player owns stays on the player's own server.</summary>
public sealed class VisitRecord : ServerRecord
{
    /// <summary>The friend's name; empty when the server hasn't sent it.</summary>
    public string friendName = "";
    public string homeUid = "";
    /// <summary>User id, name and session token there; empty until the player is signed in.</summary>
    public string uid = "", name = "", token = "";
    /// <summary>The player's rating there; -1 until the server has sent it.</summary>
    public int rating = -1;
    public ChannelSocket? socket;
}
