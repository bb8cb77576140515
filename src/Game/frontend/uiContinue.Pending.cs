namespace Strovia.Game.frontend;

public partial class uiContinue : Component
{
    public static uiContinue instance;
    public static bool isContinue;
}
