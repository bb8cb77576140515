namespace Strovia.Game.frontend;

public partial class uiTeamSelect : Component
{
    public static uiTeamSelect Instance;
    /// <summary>The player's fighters in the order of the editor.</summary>
    public static List<string> charList = [];
    public static void doSort() => charList = Global.charList;
    public void updateDisplay() { }
    public static int viewCount;
    public static string backTo;

    /// <summary>Keeps the story team in the chosen slot.</summary>
    public static void saveTeamSlot() { }
}
