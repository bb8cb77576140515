namespace Strovia.Game.match;

public partial class GameState
{

}
