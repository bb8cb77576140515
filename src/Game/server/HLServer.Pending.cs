namespace Strovia.Game.server;

public partial class HLServer
{
    public static bool isDebug;
}
