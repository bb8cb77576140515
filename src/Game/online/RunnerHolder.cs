namespace Strovia.Game.online;

/// <summary>Opens a connection to the room service and keeps it as long as its object lives.</summary>
public abstract class RunnerHolder : Component
{
    /// <summary>Its own connection, from its creation on.</summary>
    public IRunner OwnRunner { get; private set; } = null!;

    /// <summary>Where the rest of the game finds the connection; null when there is none.</summary>
    protected abstract IRunner? Runner { get; set; }

    protected virtual string Region => uiMatchMakingLobby.Instance?.Region ?? RoomService.ForMatches;

    public override void OnCreate() => Runner = OwnRunner = Services.Rooms(Region);

    /// <summary>Otherwise the others would wait for this player to reconnect.</summary>
    public override void OnQuit() => OwnRunner.ShutDown();

    public override void OnDestroy()
    {
        OwnRunner.ShutDown();
        if (Runner == OwnRunner) Runner = null;
    }
}
