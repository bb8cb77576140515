namespace Strovia.Game.online;

/// <summary>Opens a connection to the room service and keeps it as long as its object lives.</summary>
public abstract class RoomClientHolder : Component
{
    /// <summary>Its own connection, from its creation on.</summary>
    public IRoomClient OwnClient { get; private set; } = null!;

    /// <summary>Where the rest of the game finds the connection; null when there is none.</summary>
    protected abstract IRoomClient? CurrentClient { get; set; }

    protected virtual string Region => uiMatchMakingLobby.Instance?.Region ?? RoomService.MatchmakingRegion;

    public override void OnCreate() => CurrentClient = OwnClient = Services.OpenRoomClient(Region);

    /// <summary>Otherwise the others would wait for this player to reconnect.</summary>
    public override void OnQuit() => OwnClient.ShutDown();

    public override void OnDestroy()
    {
        OwnClient.ShutDown();
        if (CurrentClient == OwnClient) CurrentClient = null;
    }
}
