namespace Strovia.Game.server;

public partial class HLAuth : Component
{

}
