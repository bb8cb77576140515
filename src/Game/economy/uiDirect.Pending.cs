namespace Strovia.Game.economy;

public partial class uiDirect : Component
{
    public static string selectedCharID = "", backTo = "";
    public static int starCount;
}
