namespace Strovia.Game.ui;

public partial class uiPopup : Component
{

}
