using System.Collections;

namespace Strovia.Game.account;

/// <summary>Deleting accounts.</summary>
public sealed partial class HLServer
{
    /// <param name="callback">Whether it was deleted, and the server's message.</param>
    public static IEnumerator DeleteAccount(string uid, string password, Action<bool, string> callback) =>
        EraseAccount("delete", uid, password, 1, callback);

    /// <summary>The endpoint "delete" deletes an account, "wipe" only what it has.</summary>
    /// <param name="server">The account's server, if it isn't the current one.</param>
    internal static IEnumerator EraseAccount(string endpoint, string uid, string password, int maxRetries, Action<bool, string> callback,
        ServerRecord? server = null)
    {
        server ??= Global.Server;
        if (server.isUnverified)
        {
            callback(false, "");
            yield break;
        }
        if (HLAuth.ReplaceLostPassword(uid, password, newPassword => password = newPassword) is { } wait) yield return wait;
        HttpAnswer answer = Services.Http.Send(ConfigureRequest(HttpCall.Post(server.Url("api/" + endpoint))
            .Field("uid", HLAuth.AccountNumber(uid)).Field("password", EncDec.Encrypt(password)), RequestProfile.Critical, true, maxRetries));
        yield return answer;
        var reply = new ServerReply(answer);
        if (!reply.HasArrived)
        {
            string error = answer.Status == 0 ? answer.Error : answer.Status.ToString();
            Services.Log.Error("Error: " + error);
            callback?.Invoke(false, error);
        }
        else
        {
            if (endpoint == "wipe" && reply.Number("beginnings") is var resetCount && resetCount > FileBasedPrefs.GetIntMax(uid, PlayerRecord.ResetCountKey))
                FileBasedPrefs.SetIntMax(uid, PlayerRecord.ResetCountKey, resetCount);    // other devices have started over, too
            callback?.Invoke(reply.IsOk, reply.IsOk ? "ok" : reply.Message);
        }
    }

    /// <summary>Whether the server refused the number or the password. Its message isn't meant for players.</summary>
    internal static bool IsLoginError(string message) => message is "account_not_found" or "wrong_password";
}
