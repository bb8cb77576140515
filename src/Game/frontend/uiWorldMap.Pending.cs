namespace Strovia.Game.frontend;

public partial class uiWorldMap : Component
{
    public static uiWorldMap instance;
    public static bool mute;
    public static int selectedStageID = 1;

    public static Sprite getFace(string charID) => Global.GetPortrait(charID);
}
