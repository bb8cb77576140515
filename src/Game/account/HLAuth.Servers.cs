using System.Collections;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Nodes;

namespace Strovia.Game.account;

/// <summary>Accounts belong to a server, and a server may move.</summary>
public sealed partial class HLAuth
{
    private const int MostVisits = 20;

    /// <summary>
    /// The accounts of the server that is left are put aside until it is chosen again. Whoever comes to an address for the first time begins
    /// there as a guest, with what he has. All of it reaches the disk in one step, so that nobody is stuck in between.
    /// </summary>
    internal static void ChangeServer(string from, string to)
    {
        IPrefs prefs = Services.Prefs;
        if (from == ServerAddress.Friends) KeepVisit();
        else if (prefs.Text(KEY_UID) is { Length: > 0 } here && prefs.Text($"{KEY_UID}@{to}") is { Length: > 0 } known && here != known)
            Luggage.Move(here, known, isHome: to == ServerAddress.Own);
        bool isNew = to == ServerAddress.Friends || prefs.Text($"{KEY_UID}@{to}") == "";
        string left = prefs.Text(KEY_LEFT) is { Length: > 0 } earlier ? earlier : from;         // he got no account in between
        foreach (string key in credentials)
        {
            if (from != ServerAddress.Friends) prefs.Set($"{key}@{from}", prefs.Text(key));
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

    // ---- Friends ----

    /// <summary>The accounts of a visit: the first of them belongs to the player who came from home.</summary>
    private static JsonArray Visits
    {
        get => JsonNode.Parse(Secrets.Read(KEY_VISITS, "[]")) as JsonArray ?? [];
        set => Secrets.Write(KEY_VISITS, value.ToJsonString());
    }

    private static string HomeUid => Services.Prefs.Text($"{KEY_UID}@{ServerAddress.Own}");

    private static string FirstOf(JsonNode? visit) =>
        visit?["accounts"] is JsonArray { Count: > 0 } accounts && accounts[0] is JsonObject first ? Id(first) : "";

    /// <summary>The player comes home with what he has, and will be known there again.</summary>
    private static void KeepVisit()
    {
        var visit = new JsonObject { ["home"] = HomeUid, ["accounts"] = getProfiles() };
        if (FirstOf(visit) is not { Length: > 0 } there) return;                    // he never got in
        Luggage.Bring(there, HomeUid);
        Visits = [visit, .. Visits.Where(v => FirstOf(v) != there).Take(MostVisits).Select(static v => v?.DeepClone())];
    }

    // ---- Arriving ----

    /// <summary>
    /// Where the player is new there may be a server that knows him: the one that he has left, at another address, or that of a friend whom he
    /// has visited. Then everything goes on as it was.
    /// </summary>
    private static IEnumerator FindOrCreateAccount()
    {
        if (ServerAddress.IsVisit) yield return ServerAddress.DialNumber();
        string left = Services.Prefs.Text(KEY_LEFT);
        (string Uid, string Password, Action Enter)[] known = ServerAddress.IsVisit
            ? [.. Visits.OfType<JsonObject>().Where(static v => $"{v["home"]}" == HomeUid && FirstOf(v) != "").Select(static v =>
                (FirstOf(v), PasswordOf((JsonObject)v["accounts"]![0]!), (Action)(() => VisitAgain((JsonArray)v["accounts"]!))))]
            : [(Services.Prefs.Text($"{KEY_UID}@{left}"), Secrets.Read($"{KEY_PW}@{left}"), () => TakeUp(left))];
        foreach (var (uid, password, enter) in known)
        {
            if (uid == "" || password == "") continue;
            string question = Guid.NewGuid().ToString("N"), dialled = $"{HLServer.protocol}://{HLServer.host}";
            HttpAnswer answer = Services.Http.Send(HLServer.Quick(HttpCall.Post(HLServer.Address("prove"))
                .Field("uid", Number(uid)).Field("question", question).Field("address", dialled)));
            yield return answer;
            if (answer.Status is 0 or 429 or >= 500)                // it can't say yet; a server that doesn't know the question says 404
            {
                yield return Pause();
                setState(STATE.ACCOUNT_CREATE);
                yield break;
            }
            if (new ServerReply(answer).Text("proof") != Proof(password, question, dialled)) continue;
            enter();
            yield break;
        }
        yield return CreateAccount(null);
    }

    private static void TakeUp(string left)
    {
        Services.Prefs.Set(KEY_LEFT, "");
        foreach (string key in credentials) Services.Prefs.Set(key, Services.Prefs.Text($"{key}@{left}"));
        Global.SavePlayerPrefs();
        setState(STATE.SOCKET_TOKEN_CONNECT);
    }

    private static void VisitAgain(JsonArray accounts)
    {
        var own = (JsonObject)accounts[0]!;
        Luggage.Take(HomeUid, Id(own));
        Secrets.Write(KEY_PROFILES, accounts.ToJsonString());
        Global.My = new();
        setAccountLogin(Id(own), PasswordOf(own));
        Global.loadRecord(Id(own), false);
    }

    /// <summary>
    /// What only a server can say that has the account, and is the one that was dialled: it proves nothing for another address, so nobody can have
    /// the question answered there. The password itself is told to nobody who hasn't.
    /// </summary>
    public static string Proof(string password, string question, string address) => Proof(SHA256.HashData(Encoding.UTF8.GetBytes(password)), question, address);

    /// <param name="password">As the server keeps it.</param>
    public static string Proof(byte[] password, string question, string address) =>
        Convert.ToHexStringLower(HMACSHA256.HashData(password, Encoding.UTF8.GetBytes($"{question}\n{address}")));
}
