namespace Strovia.Game.economy;

public partial class uiPopupItems : Component
{
    public static string backTo = "", skinID = "";
}
