namespace Strovia.Game.online;

public partial class uiLobbyFusion : Component
{
    public static uiLobbyFusion Instance;
    public static bool isPWLocked;
    public static void Disconnect() { }
    /// <summary>The lobby lies below the screen that is left.</summary>
    public void ReturnFrom(Node screen) => uiFade.fadeAndLoad(null, screen);
}
