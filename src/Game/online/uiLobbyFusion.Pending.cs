namespace Strovia.Game.online;

public partial class uiLobbyFusion : Component
{
    public static uiLobbyFusion Instance;
    public static bool isPWLocked;
    public static void Disconnect() { }
}
