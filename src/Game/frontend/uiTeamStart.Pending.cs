namespace Strovia.Game.frontend;

public partial class uiTeamStart
{
    public static int viewCount;
}
