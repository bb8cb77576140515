namespace Strovia.Game.online;

/// <summary>The connection that carries the list of rooms and the room of every online match.</summary>
public sealed class HLFusionNetwork : RoomClientHolder
{
    /// <summary>Null outside of online play.</summary>
    public static ref IRoomClient? runner => ref Global.runner;

    /// <summary>The same, for code that only runs while there is a connection.</summary>
    public static IRoomClient Client => runner ?? throw new InvalidOperationException("There is no connection to the rooms");

    protected override IRoomClient? CurrentClient { get => runner; set => runner = value; }

    /// <summary>A match found by matchmaking is played in the region of the search.</summary>
    protected override string Region => Global.isPVPMatchMaking ? base.Region : uiLobbyFusion._region;
}
