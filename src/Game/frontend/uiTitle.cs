namespace Strovia.Game.frontend;

public partial class uiTitle : Component
{

}
