namespace Strovia.Game.economy;

public partial class uiShopSkins : Component
{
    public static uiShopSkins instance;
    public void UpdateDisplay() { }
    public static string backTo = "";
}
