namespace Strovia.Game.ui;

/// <summary>The popups of all screens: one layer, one child for each kind, one set of answers.</summary>
public sealed partial class uiPopup : Component
{
    public delegate void PopUpDelegate();
    public delegate void PopUpDelegateCheckBox(bool isOn);
    public delegate void PopUpDelegateText(string text);

    public static string password = "";
    public static Node root;
    public static PopUpDelegate btnYesCallback, btnNoCallback;
    public static PopUpDelegateCheckBox btnYesCallbackCheckbox, btnNoCallbackCheckbox;
    public static PopUpDelegateText btnPasswordOKCallback;
    public static Node uiPopupCanvasObj;

    /// <summary>Whether a popup of the current layer is open.</summary>
    public static bool isShowing() => throw new NotImplementedException();
}
