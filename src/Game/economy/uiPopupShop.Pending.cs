namespace Strovia.Game.economy;

public partial class uiPopupShop : Component
{
    public static uiPopupShop instance;
    public void show500Coins() { }
    public void show5500Coins() { }
    public static int blockPraiseFrame;
    public static bool isShowing;
    public static string backTo = "";
}
