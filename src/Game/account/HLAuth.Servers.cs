using System.Collections;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Nodes;

namespace Strovia.Game.account;

/// <summary>Accounts belong to a server, and a server may move.</summary>
public sealed partial class HLAuth
{
    private const int MostFriends = 20;

    /// <summary>
    /// The accounts of the server that is left are put aside until it is chosen again. Whoever comes to an address for the first time begins
    /// there as a guest, with what he has. All of it reaches the disk in one step, so that nobody is stuck in between.
    /// </summary>
    internal static void ChangeServer(string from, string to)
    {
        IPrefs prefs = Services.Prefs;
        if (prefs.Text(KEY_UID) is { Length: > 0 } here && prefs.Text($"{KEY_UID}@{to}") is { Length: > 0 } known && here != known)
            Luggage.Move(here, known);
        bool isNew = prefs.Text($"{KEY_UID}@{to}") == "";
        string left = prefs.Text(KEY_LEFT) is { Length: > 0 } earlier ? earlier : from;         // he got no account in between
        foreach (string key in credentials)
        {
            prefs.Set($"{key}@{from}", prefs.Text(key));
            if (!isNew || key != KEY_UID) prefs.Set(key, isNew ? "" : prefs.Text($"{key}@{to}"));
            if (!isNew) prefs.Delete($"{key}@{to}");                // who is there changes what he has there
        }
        prefs.Set(KEY_LEFT, isNew ? left : "");
        Global.SavePlayerPrefs();
    }

    /// <summary>Another server signs the player in from the beginning.</summary>
    internal static void Forget()
    {
        setState(STATE.INIT);
        vain = _frameCount = _createAccountAttempts = 0;
    }

    /// <summary>Where the player is new there may be the server that he has left, at another address. Then everything goes on as it was.</summary>
    private static IEnumerator FindOrCreateAccount()
    {
        string left = Services.Prefs.Text(KEY_LEFT), uid = Services.Prefs.Text($"{KEY_UID}@{left}"), password = Secrets.Read($"{KEY_PW}@{left}");
        bool? isThat = false;
        if (uid != "" && password != "") yield return Prove(Global.Server, uid, password, answer => isThat = answer);
        if (isThat == false)
        {
            yield return CreateAccount(null);
            yield break;
        }
        if (isThat == true)
        {
            Services.Prefs.Set(KEY_LEFT, "");
            foreach (string key in credentials) Services.Prefs.Set(key, Services.Prefs.Text($"{key}@{left}"));
            Global.SavePlayerPrefs();
        }
        else yield return Pause();
        setState(isThat == true ? STATE.SOCKET_TOKEN_CONNECT : STATE.ACCOUNT_CREATE);
    }

    // ---- Friends: their servers know him by accounts that own nothing ----

    private static JsonArray Friends
    {
        get => JsonNode.Parse(Secrets.Read(KEY_FRIENDS, "[]")) as JsonArray ?? [];
        set => Secrets.Write(KEY_FRIENDS, value.ToJsonString());
    }

    /// <summary>Numbers and passwords that the servers of friends have given to an account of this device, the newest first.</summary>
    internal static IEnumerable<(string Number, string Password)> KnownToFriends(string home) =>
        Friends.OfType<JsonObject>().Where(f => $"{f["home"]}" == home).Select(static f => (Id(f), PasswordOf(f)));

    internal static void KeepForFriends(string home, string number, string password)
    {
        var account = new JsonObject { ["home"] = home, ["user_id"] = number, ["user_password"] = password };
        Friends = [account, .. Friends.OfType<JsonObject>().Where(f => Id(f) != number).Take(MostFriends).Select(static f => f.DeepClone())];
        Global.SavePlayerPrefs();
    }

    /// <summary>He has another account at home, which takes the place of the one before.</summary>
    private static void MoveFriends(string from, string to)
    {
        JsonArray friends = Friends;
        foreach (JsonObject account in friends.OfType<JsonObject>().Where(f => $"{f["home"]}" == from)) account["home"] = to;
        Friends = friends;
    }

    // ---- Proof ----

    /// <summary>Asks whether a server has an account and is the one that was dialled. The password itself is told to nobody who hasn't proved it.</summary>
    /// <param name="tell">Gets null when it can't say yet.</param>
    internal static IEnumerator Prove(ServerRecord server, string uid, string password, Action<bool?> tell)
    {
        string question = Guid.NewGuid().ToString("N"), dialled = $"{server.protocol}://{server.host}";
        HttpAnswer answer = Services.Http.Send(HLServer.Quick(HttpCall.Post(server.Url("api/prove"))
            .Field("uid", Number(uid)).Field("question", question).Field("address", dialled)));
        yield return answer;
        tell(answer.Status is 0 or 429 or >= 500 ? null : new ServerReply(answer).Text("proof") == Proof(password, question, dialled));
    }

    /// <summary>
    /// What only a server can say that has the account, and is the one that was dialled: it proves nothing for another address, so nobody can have
    /// the question answered there.
    /// </summary>
    public static string Proof(string password, string question, string address) => Proof(SHA256.HashData(Encoding.UTF8.GetBytes(password)), question, address);

    /// <param name="password">As the server keeps it.</param>
    public static string Proof(byte[] password, string question, string address) =>
        Convert.ToHexStringLower(HMACSHA256.HashData(password, Encoding.UTF8.GetBytes($"{question}\n{address}")));
}
