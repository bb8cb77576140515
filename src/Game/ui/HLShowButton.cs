namespace Strovia.Game.ui;

/// <summary>Shows the signs of the gamepad's buttons that a hint asks for, in the order of letters the player chose.</summary>
public sealed class HLShowButton : Component
{
    public Node? btnA, btnB, btnX, btnY, btnL, btnR, btnUp;
    public bool showBtnA, showBtnB, showBtnX, showBtnY, showBtnL, showBtnR, showBtnUp;
    public bool isABXY, isSkills;

    public override void OnFrame()
    {
        bool isAsNamed = node.Name == "mobile" || Global.isGamepadNeutral || Global.gamepadABXYBAYX == 1;
        bool isSwapped = !isAsNamed && Global.gamepadABXYBAYX == 2;
        Set(btnA, isAsNamed && showBtnA || isSwapped && showBtnB);
        Set(btnB, isAsNamed && showBtnB || isSwapped && showBtnA);
        Set(btnX, isAsNamed && showBtnX || isSwapped && showBtnY);
        Set(btnY, isAsNamed && showBtnY || isSwapped && showBtnX);
        Set(btnL, showBtnL);
        Set(btnR, showBtnR);
        Set(btnUp, showBtnUp);
    }

    private static void Set(Node? sign, bool isOn)
    {
        if (Exists(sign)) sign.Active = isOn;
    }

    internal void SetFlags(bool a, bool b, bool x, bool y, bool l, bool r, bool up) =>
        (showBtnA, showBtnB, showBtnX, showBtnY, showBtnL, showBtnR, showBtnUp) = (a, b, x, y, l, r, up);
}
