namespace Strovia.Game.online;

public partial class FusionMenu : Component
{
    public static FusionMenu Instance;

    public static bool inRoom(int pid) => false;
    public void setMapName(int mapId) { }
}
