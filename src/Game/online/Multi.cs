namespace Strovia.Game.online;

public partial class Multi : Component
{

}
