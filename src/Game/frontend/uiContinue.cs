namespace Strovia.Game.frontend;

public sealed partial class uiContinue : Component
{
    public static uiContinue instance;
    public static bool isContinue;
}
