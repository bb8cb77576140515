namespace Strovia.Game.match;

public partial class uiPause : Component
{
    public static uiPause instance;

    /// <summary>Step up to which the press that closed the menu is no jump.</summary>
    public static int blockJumpFrame = -1;

    public static bool isShowing() => Exists(instance) && instance.node.ActiveInTree;
    public void btnResume() => throw new NotImplementedException();
    public void btnQuit() => throw new NotImplementedException();
    public void UpdateDisplay() => throw new NotImplementedException();
}
