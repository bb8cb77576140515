namespace Strovia.Game.core;

public partial class Common : Component
{

}
