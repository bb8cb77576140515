namespace Strovia.Game.frontend;

public partial class uiTeamSelect : Component
{
    public static int viewCount;
    public static string backTo;

    /// <summary>Keeps the story team in the chosen slot.</summary>
    public static void saveTeamSlot() { }
}
