namespace Strovia.Game.ui;

/// <summary>Drives the menus by keyboard and gamepad, and knows which device is in use.</summary>
public sealed partial class HolCtrlUI : Component
{
    public static Node uiCursorObj;
    public static bool isScreenToched;
    public static int _playerNo;
    /// <summary>Real seconds until which presses are refused, so that a double press counts once.</summary>
    public static float blockFastClicks;

    public static bool IsGamepadsPressed(int PlayerId) => throw new NotImplementedException();
    public static bool IsKeyboardPressed(int PlayerId) => throw new NotImplementedException();
    public static bool IsKeyboardOrGamepadsPressed(int PlayerId) => throw new NotImplementedException();
    public static bool IsGamepadsPressed() => throw new NotImplementedException();
    public static bool IsKeyboardPressed() => throw new NotImplementedException();
    public static bool IsKeyboardOrGamepadsPressed() => throw new NotImplementedException();
    public static bool RewairedPlayer_GetAnyButton(int controllerID) => throw new NotImplementedException();
    public static bool RewairedPlayer_GetButton(int controllerID, string name) => throw new NotImplementedException();
    public static bool RewairedPlayer_GetButtonDown(int controllerID, string name) => throw new NotImplementedException();
    public static bool GetButton(string key) => throw new NotImplementedException();
    public static bool GetButtonDown(string key) => throw new NotImplementedException();
    public static bool HasMouseMoved() => throw new NotImplementedException();
    public static Selectable selectFirstSelectable() => throw new NotImplementedException();
}
