namespace Strovia.Game.ui;

public partial class uiFade : Component
{

}
