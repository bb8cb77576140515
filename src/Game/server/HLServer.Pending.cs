using System.Collections;
using System.Text.Json.Nodes;

namespace Strovia.Game.server;

public partial class HLServer
{
    public static HLServer instance;
    public static bool gotServerWallet, isDebug;
    /// <summary>Where the server is. Without a host every request fails at once.</summary>
    public static string protocol = "https", host = "";

    public static string getRemoteSetting(string key, string otherwise) => otherwise;

    public void SubmitCharElo(string matchId, bool won, int opponentID, string[] myChars, string[] opponentChars) { }

    /// <summary>Without a server nothing comes back.</summary>
    public static void syncRecord(string uid, string password, bool slient, bool clearPushToken, Action<bool> isSuccess) => isSuccess?.Invoke(false);

    /// <summary>Runs something that outlives the screen that asked for it.</summary>
    public static void HLStartCoroutine(IEnumerator routine)
    {
        if (!Exists(instance)) instance = Add(new Node("HLServer")).Add<HLServer>();
        instance.StartRoutine(routine);
    }

    // No answer ever comes: each call ends as a failed request does.

    public static IEnumerator useGems(int gems, Action ok, Action fail)
    {
        yield return null;
    }

    public static IEnumerator unlockStage(int modeID, int stageID, float coinsEarned, int acctLv, float acctXp, Action<JsonNode> reply)
    {
        yield return null;
        reply(null);
    }

    public static IEnumerator getDraftCallback(string type, string backToOnNetError, Node destroyObj, Action<JsonNode> reply)
    {
        yield return null;
        uiFade.fadeAndLoad(backToOnNetError, destroyObj);
    }

    public static System.Collections.IEnumerator useTokensRun(Action ok, Action fail) { ok(); yield break; }
    public static System.Collections.IEnumerator useTokenContinue(Action ok, Action fail) { ok(); yield break; }
    public static System.Collections.IEnumerator addItem(string itemFullName, Action ok, Action fail) { fail(); yield break; }
    public static System.Collections.IEnumerator buySkin(string skinID, string backToOnNetError, Node destroyObj) { yield break; }
    public static IEnumerator mergeItem(string itemFullName, Action ok, Action fail) { fail(); yield break; }
    public static IEnumerator getDraft(string type, string backToOnNetError, Node destroyObj) { yield break; }
    public static IEnumerator getDirect(string char1, string backToOnNetError, Node destroyObj) { yield break; }
    public static void SavePendingPrizeClaim() { }
    public static bool TryGetPendingPrizeClaim() => false;
    public static IEnumerator ProcessPendingPrizeClaim(Action ok, Action fail) { fail(); yield break; }
}
