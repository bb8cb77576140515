using System.Text.Json.Nodes;

namespace Strovia.Game.core;

/// <summary>A server on which the device plays, and what it has said about itself. Another server means a new one.</summary>
public class ServerRecord
{
    /// <summary>Where it is. Without a host the game is played alone.</summary>
    public string protocol = "https", wsprotocol = "wss", host = "", type = "prod";
    /// <summary>It runs on this computer; it lives inside this game.</summary>
    public bool isHere, isOwn;
    /// <summary>On another computer somebody else may have its address by now: it hears no password and no session before it has proved to know the player.</summary>
    public bool isDoubted;
    /// <summary>Its last good settings; null before they came.</summary>
    public JsonObject? settings;
    /// <summary>The player has read that he plays without it.</summary>
    public bool hasToldOffline;
    /// <summary>Seen from there, the player is in China. Rooms of that country are the only ones that he reaches well.</summary>
    public bool isChina;
    /// <summary>The player reaches the well-known host that it names.</summary>
    public bool canGoogle = true;
    /// <summary>Seconds by which its clock is ahead of this computer's.</summary>
    public long clockAhead;
    /// <summary>Online modes that it has switched on.</summary>
    public bool hasCOOP = true, hasPVP = true;

    /// <param name="path">Without a stroke before it.</param>
    public string Url(string path) => $"{protocol}://{host}/{path}";
}
