namespace Strovia.Game.frontend;

public partial class uiTeamSelect : Component
{
    public static int viewCount;
}
