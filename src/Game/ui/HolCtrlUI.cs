namespace Strovia.Game.ui;

public partial class HolCtrlUI : Component
{

}
