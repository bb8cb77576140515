namespace Strovia.Game.ui;

/// <summary>Closes the screen on which keys and gamepads are set up.</summary>
public sealed class uiControlMapper : Component
{
    public void btnCustomDone()
    {
        Common.PlaySound("sfxClick1");
        uiFade.fadeAndLoad("uiSettings", node);
    }
}
