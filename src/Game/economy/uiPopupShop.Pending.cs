namespace Strovia.Game.economy;

public partial class uiPopupShop : Component
{
    public static int blockPraiseFrame;
    public static bool isShowing;
    public static string backTo = "";
}
