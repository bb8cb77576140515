using System.Collections;
using System.Security.Cryptography;
using System.Text;

namespace Strovia.Game.account;

/// <summary>Accounts belong to a server, and a server may move.</summary>
public sealed partial class HLAuth
{
    /// <summary>
    /// The accounts of the server that is left are put aside until it is chosen again. Whoever comes to an address for the first time begins
    /// there as a guest, with what he has.
    /// </summary>
    internal static void ChangeServer(string from, string to)
    {
        IPrefs prefs = Services.Prefs;
        bool isNew = prefs.Text($"{KEY_UID}@{to}") == "";
        string left = prefs.Text(KEY_LEFT) is { Length: > 0 } earlier ? earlier : from;         // he got no account in between
        foreach (string key in credentials)
        {
            string here = prefs.Text(key);
            prefs.Set($"{key}@{from}", here);
            if (!isNew || key != KEY_UID) prefs.Set(key, prefs.Text($"{key}@{to}"));
        }
        prefs.Set(KEY_LEFT, isNew ? left : "");
        Global.SavePlayerPrefs();
    }

    /// <summary>At a new address there may be the server that was left: then everything goes on as it was.</summary>
    private static IEnumerator FindOrCreateAccount()
    {
        string left = Services.Prefs.Text(KEY_LEFT), uid = Services.Prefs.Text($"{KEY_UID}@{left}"), password = Secrets.Read($"{KEY_PW}@{left}");
        if (left != "" && uid != "" && password != "")
        {
            string question = Guid.NewGuid().ToString("N");
            HttpAnswer answer = Services.Http.Send(HLServer.Quick(HttpCall.Post(HLServer.Address("prove")).Field("uid", uid).Field("question", question)));
            yield return answer;
            if (answer.Status is 0 or 429 or >= 500)                // it can't say yet; a server that doesn't know the question says 404
            {
                yield return Pause();
                setState(STATE.ACCOUNT_CREATE);
                yield break;
            }
            if (new ServerReply(answer).Text("proof") == Proof(password, question))
            {
                Services.Prefs.Set(KEY_LEFT, "");
                foreach (string key in credentials) Services.Prefs.Set(key, Services.Prefs.Text($"{key}@{left}"));
                Global.SavePlayerPrefs();
                setState(STATE.SOCKET_TOKEN_CONNECT);
                yield break;
            }
        }
        yield return CreateAccount(null);
    }

    /// <summary>What only a server can say that has the account. The password itself is told to nobody who hasn't.</summary>
    private static string Proof(string password, string question) =>
        Convert.ToHexStringLower(HMACSHA256.HashData(SHA256.HashData(Encoding.UTF8.GetBytes(password)), Encoding.UTF8.GetBytes(question)));
}
