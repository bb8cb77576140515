namespace Strovia.Game.economy;

public partial class uiAlbum : Component
{
    public static string backTo = "";
}
