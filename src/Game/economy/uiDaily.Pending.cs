namespace Strovia.Game.economy;

public partial class uiDaily : Component
{
    /// <summary>Fighter of the day, at half price.</summary>
    public static string dailyCharID = "";
    public static System.Collections.IEnumerator GetDaily() { yield break; }
}
