namespace Strovia.Game.server;

public partial class uiAccounts : Component
{
    public static uiAccounts instance;
    public static string backTo = "";

    public static void UpdateDisplay() { }
}
