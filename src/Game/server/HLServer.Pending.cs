namespace Strovia.Game.server;

public partial class HLServer
{
    public static bool gotServerWallet, isDebug;

    /// <summary>Without a server nothing comes back.</summary>
    public static void syncRecord(string uid, string password, bool slient, bool clearPushToken, Action<bool> isSuccess) => isSuccess?.Invoke(false);
}
