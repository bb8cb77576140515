namespace Strovia.Game.economy;

public partial class uiPopupUpgrade : Component
{
    public static uiPopupUpgrade instance;
}
