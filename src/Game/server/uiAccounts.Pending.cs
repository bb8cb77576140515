namespace Strovia.Game.server;

public partial class uiAccounts : Component
{
    public static uiAccounts instance;

    public static void UpdateDisplay() { }
}
