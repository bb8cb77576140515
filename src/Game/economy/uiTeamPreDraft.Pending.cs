namespace Strovia.Game.economy;

public partial class uiTeamPreDraft : Component
{
    public static string backTo;
}
