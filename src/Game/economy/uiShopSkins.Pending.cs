namespace Strovia.Game.economy;

public partial class uiShopSkins : Component
{
    public static string backTo = "";
}
