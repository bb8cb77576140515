namespace Strovia.Game.match;

public partial class UIGame : Component
{

}
