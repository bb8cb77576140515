namespace Strovia.Game.match;

public partial class uiPause : Component
{
    public static bool isShowing() => false;
}
