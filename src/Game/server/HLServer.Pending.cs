namespace Strovia.Game.server;

public partial class HLServer
{
    public static bool gotServerWallet, isDebug;
}
