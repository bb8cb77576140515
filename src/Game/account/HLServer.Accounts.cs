using System.Collections;

namespace Strovia.Game.account;

/// <summary>The end of what an account holds.</summary>
public sealed partial class HLServer
{
    /// <summary>Deletes what an account holds.</summary>
    /// <param name="callback">Whether it is gone, and what the server says.</param>
    internal static IEnumerator Wipe(string uid, string password, Action<bool, string> callback)
    {
        HttpAnswer answer = Services.Http.Send(ConfigureRequest(HttpCall.Post(Address("wipe")).Field("uid", uid).Field("password", EncDec.Encrypt(password)),
            RequestProfile.Critical, true, 0));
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
