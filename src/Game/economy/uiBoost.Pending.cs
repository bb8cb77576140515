namespace Strovia.Game.economy;

public partial class uiBoost
{
    public static bool[] hasBoost = new bool[5];
    public static string friendCharID = "";

    public static void clearBoosts() => Array.Clear(hasBoost);
}
