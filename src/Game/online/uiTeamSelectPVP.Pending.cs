namespace Strovia.Game.online;

public partial class uiTeamSelectPVP : Component
{
    public static uiTeamSelectPVP Instance;
}
