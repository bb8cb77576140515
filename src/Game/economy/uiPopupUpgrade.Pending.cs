namespace Strovia.Game.economy;

public partial class uiPopupUpgrade : Component
{
    public static uiPopupUpgrade instance;
    public static string charID;

    /// <summary>Points of a fighter that aren't spent yet.</summary>
    public static int GetStatLeft(CharInfo info) => 0;
}
