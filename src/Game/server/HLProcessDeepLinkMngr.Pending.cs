namespace Strovia.Game.server;

public partial class HLProcessDeepLinkMngr : Component
{
    /// <summary>The link that opened the game.</summary>
    public static string deeplinkURL = "[none]";
}
