namespace Strovia.Game.economy;

public partial class uiBoost : Component
{

}
