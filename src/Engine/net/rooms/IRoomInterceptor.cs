namespace Strovia.Engine;

/// <summary>Learns what happens in the rooms of a <see cref="RoomRelay"/>. Called within its lock: must return at once and not call back.</summary>
public interface IRoomInterceptor
{
    /// <summary>The room as this account may open or enter it; null to refuse.</summary>
    /// <param name="isNewRoom">The room doesn't exist yet.</param>
    RoomRequest? Admit(RoomRequest request, string account, bool isNewRoom) => request;

    void OnJoined(string room, string account) { }

    /// <param name="accountsLeftBehind">Accounts that were left behind in the room, with working connections.</param>
    /// <param name="isConnectionLost">The connection of this account broke and didn't come back; otherwise the player left.</param>
    void OnLeft(string room, string account, IReadOnlyCollection<string> accountsLeftBehind, bool isConnectionLost) { }
}
