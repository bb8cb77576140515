namespace Strovia.Engine;

/// <summary>Carries messages between a player's machine and the room service. Its events come on the main thread.</summary>
public interface IRoomConnection
{
    event Action? Opened;
    event Action<RoomMessage>? Received;
    /// <summary>It has ended, or could not be opened.</summary>
    event Action? Closed;
    void Connect();
    void Send(RoomMessage message);
    void Close();
    /// <summary>Drops a broken connection but keeps the player's place in the room.</summary>
    void Abort() => Close();
}
