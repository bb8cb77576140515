namespace Strovia.Game.frontend;

public partial class uiTypes : Component
{
    public static uiTypes instance;
}
