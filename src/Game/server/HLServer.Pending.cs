namespace Strovia.Game.server;

public partial class HLServer
{
    public static HLServer instance;
    public static bool gotServerWallet, isDebug;

    public void SubmitCharElo(string matchId, bool won, int opponentID, string[] myChars, string[] opponentChars) { }

    /// <summary>Without a server nothing comes back.</summary>
    public static void syncRecord(string uid, string password, bool slient, bool clearPushToken, Action<bool> isSuccess) => isSuccess?.Invoke(false);
}
