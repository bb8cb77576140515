namespace Strovia.Game.frontend;

public partial class uiTitle
{
    public static int selectedDiffID;

    public static void UpdateDisplay() { }
}
