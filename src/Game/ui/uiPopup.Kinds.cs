namespace Strovia.Game.ui;

public sealed partial class uiPopup
{
    public static void ShowPopupOK(string title, string body) => throw new NotImplementedException();
    public static void ShowPopupType(string title, string body, int iconType) => throw new NotImplementedException();
    public static void ShowPopupStar(string title, string body) => throw new NotImplementedException();
    public static void ShowPopupBoost(string title, string body, int lv, int number, PopUpDelegate yes, PopUpDelegate no, string yesLabel, string noLabel) => throw new NotImplementedException();
    public static void ShowPopupCoins(PopUpDelegate yes, PopUpDelegate no, string yesLabel, string noLabel) => throw new NotImplementedException();
    public static void ShowPopupGems(PopUpDelegate yes, PopUpDelegate no, string yesLabel, string noLabel) => throw new NotImplementedException();
    public static void ShowPopupReset(int number, PopUpDelegate yes, PopUpDelegate no, string yesLabel, string noLabel) => throw new NotImplementedException();
    public static void ShowPopupSkin(int number, PopUpDelegate yes, PopUpDelegate no, string yesLabel, string noLabel) => throw new NotImplementedException();
    public static void ShowPopupValueDraft(PopUpDelegate yes, PopUpDelegate no) => throw new NotImplementedException();
    public static void ShowPopupRareDraft(PopUpDelegate yes, PopUpDelegate no) => throw new NotImplementedException();
    public static void ShowBuyCharacter(string charID, int gems, PopUpDelegate yes, PopUpDelegate no) => throw new NotImplementedException();
    public static void ShowPopupYesNo(string title, string body, PopUpDelegate yes, PopUpDelegate no, string yesLabel, string noLabel) => throw new NotImplementedException();
    public static void ShowPopupLag(PopUpDelegate yes, PopUpDelegate no) => throw new NotImplementedException();
    public static void ShowPopupRate(string title, string body, PopUpDelegate yes, PopUpDelegate no, string yesLabel, string noLabel) => throw new NotImplementedException();
    public static void ShowPopupYesNoCheckBox(string title, string body, string txtcheckbox, PopUpDelegateCheckBox yes, PopUpDelegateCheckBox no) => throw new NotImplementedException();
    public static void ShowPopupDelete(PopUpDelegate yes, PopUpDelegate no) => throw new NotImplementedException();
    public static void ShowPopupPassword(string title, string defaultPassword, PopUpDelegateText ok) => throw new NotImplementedException();
    public static void ShowPopupMini(string body) => throw new NotImplementedException();
    public static void ShowPopupBuyPrompt(string body, string txtBuy, float x, float y, float z, bool upsidedown, PopUpDelegate callback) => throw new NotImplementedException();
    public static void ShowPopupExitGame(PopUpDelegate yes, PopUpDelegate no) => throw new NotImplementedException();
}
