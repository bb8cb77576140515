namespace Strovia.Game.match;

public partial class uiPause : Component
{
    /// <summary>Step up to which the press that closed the menu is no jump.</summary>
    public static int blockJumpFrame = -1;

    public static bool isShowing() => false;
}
