namespace Strovia.Game.online;

public partial class uiLobbyFusion : Component
{
    public const string CUSTOM_LOBBY_NAME = "v30";
    public static uiLobbyFusion Instance;
    public static bool _isPWLocked;
    public static string _region = "hk";
    /// <summary>Milliseconds to the room service and back; 0 before it was measured.</summary>
    public static int _lobbyPing;

    public static void Disconnect() { }
    /// <summary>The lobby lies below the screen that is left.</summary>
    public void ReturnFrom(Node screen) => uiFade.fadeAndLoad(null, screen);
    /// <summary>Opens a room for the chosen stage, if the lobby lies below.</summary>
    public static void StartGame() { }
    public void btnBack() => uiFade.fadeAndLoad("uiTitle", node);
    public void OnSessionListUpdated(IRunner runner, IReadOnlyList<RoomInfo> rooms) { }
}
