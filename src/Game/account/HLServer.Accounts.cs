using System.Collections;

namespace Strovia.Game.account;

/// <summary>The end of an account.</summary>
public sealed partial class HLServer
{
    /// <param name="callback">Whether it is gone, and what the server says.</param>
    public static IEnumerator DeleteAccount(string uid, string password, Action<bool, string> callback) =>
        EndAccount("delete", uid, password, 1, callback);

    /// <summary>Deletes an account, or what it holds, and tells how that went.</summary>
    /// <param name="server">That which has it, if it isn't his own.</param>
    internal static IEnumerator EndAccount(string call, string uid, string password, int retries, Action<bool, string> callback, ServerRecord? server = null)
    {
        server ??= Global.Server;
        if (server.isDoubted)
        {
            callback(false, "");
            yield break;
        }
        if (HLAuth.Unlock(uid, password, fresh => password = fresh) is { } key) yield return key;
        HttpAnswer answer = Services.Http.Send(ConfigureRequest(HttpCall.Post(server.Url("api/" + call)).Field("uid", HLAuth.Number(uid)).Field("password", EncDec.Encrypt(password)),
            RequestProfile.Critical, true, retries));
        yield return answer;
        var reply = new ServerReply(answer);
        if (!reply.HasArrived)
        {
            string error = answer.Status == 0 ? answer.Error : answer.Status.ToString();
            Services.Log.Error("Error: " + error);
            callback?.Invoke(false, error);
        }
        else callback?.Invoke(reply.IsOk, reply.IsOk ? "ok" : reply.Message);
    }

    /// <summary>Whether the server refused the number or the password; its words are none for players.</summary>
    internal static bool IsWrongAccount(string message) => message is "account_not_found" or "wrong_password";
}
