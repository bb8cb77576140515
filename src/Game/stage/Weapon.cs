namespace Strovia.Game.stage;

public partial class Weapon : GameObj
{

}
