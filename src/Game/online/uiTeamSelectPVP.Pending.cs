namespace Strovia.Game.online;

public partial class uiTeamSelectPVP : Component
{
    public static uiTeamSelectPVP Instance;
    public static string backTo;
}
