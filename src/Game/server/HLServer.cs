namespace Strovia.Game.server;

public partial class HLServer : Component
{

}
