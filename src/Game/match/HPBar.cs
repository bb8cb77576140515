namespace Strovia.Game.match;

public partial class HPBar : Component
{

}
