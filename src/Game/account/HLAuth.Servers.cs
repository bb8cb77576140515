using System.Collections;
using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Text;

namespace Strovia.Game.account;

/// <summary>Accounts belong to a server, and a server may move.</summary>
public sealed partial class HLAuth
{
    /// <summary>
    /// The accounts of the server that is left are put aside until it is chosen again. Whoever comes to an address for the first time begins
    /// there as a guest, with what he has. All of it reaches the disk in one step, so that nobody is stuck in between.
    /// </summary>
    internal static void ChangeServer(string from, string to)
    {
        IPrefs prefs = Services.Prefs;
        (string here, string known) = (prefs.Text(KEY_UID), prefs.Text($"{KEY_UID}@{to}"));
        bool isNew = known == "";
        if (here != "" && !isNew && here != known) Luggage.Move(here, known);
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

    /// <summary>
    /// Where the player is new there may be the server that he has left, at another address: then everything goes on as it was. And who has the address
    /// of his own today may be somebody else.
    /// </summary>
    private static IEnumerator Recognise()
    {
        (ServerRecord server, bool isNew) = (Global.Server, password() == "");
        string known = isNew ? "@" + Services.Prefs.Text(KEY_LEFT) : "", uid = Services.Prefs.Text(KEY_UID + known), secret = Secrets.Read(KEY_PW + known);
        string? verdict = Unknown, dialled = $"{server.protocol}://{server.host}";
        if (uid != "" && secret != "") yield return Prove(server, uid, secret, answer => verdict = answer);
        if (verdict == Proven || (!isNew && verdict is not (null or Unknown) && server.protocol == Uri.UriSchemeHttps))      // a certificate says whose a name is
        {
            foreach (string key in isNew ? credentials : []) Services.Prefs.Set(key, Services.Prefs.Text(key + known));
            Services.Prefs.Set(KEY_LEFT, "");
            Global.SavePlayerPrefs();
            (vain, server.isDoubted) = (0, false);
            setState(STATE.SOCKET_TOKEN_CONNECT);
        }
        else if (isNew && verdict != null) yield return CreateAccount(null);
        else if (verdict == Unknown) yield return Return(server, uid);
        else
        {
            if (verdict != null)
            {
                Services.Log.Error($"{server.host} doesn't prove to know account {Number(uid)} and hears nothing of it: {verdict}");
                if (!server.hasToldOffline) HLServer.HLStartCoroutine(HLServer.TellOffline(Kit.Say(verdict == Elsewhere ? "isUnproven" : "playingOffline", dialled)));
            }
            yield return Pause();
            setState(isNew ? STATE.ACCOUNT_CREATE : STATE.CREATE_OR_LOGIN);
        }
    }

    /// <summary>The account in whose place one was made, because the server of that day didn't know it.</summary>
    private const string Before = ":before";

    /// <summary>Somebody else may have had the address for a day, and his own server has it again: then he is who he was, with what he has gained since.</summary>
    private static IEnumerator Return(ServerRecord server, string uid)
    {
        (string before, string? verdict) = (Services.Prefs.Text(uid + Before), Unknown);
        string secret = First(getProfiles(), before) is { } profile && IsLive(profile) ? PasswordOf(profile) : "";
        if (secret != "") yield return Prove(server, before, secret, answer => verdict = answer);
        if (verdict == null) yield return Pause();
        if (uid != HLAuth.uid()) yield break;
        if (verdict == null) setState(STATE.CREATE_OR_LOGIN);
        else if (verdict != Proven) BeginAgain();
        else
        {
            Global.saveRecord(uid, false);
            Luggage.Move(uid, before);
            Luggage.Arrive(uid, Luggage.CoinsOf(uid));       // none comes twice
            server.isDoubted = false;
            PlayAs(before, secret, false);
        }
    }

    // ---- Proof ----

    internal const string Proven = "proven", Unknown = "account_not_found", Elsewhere = "another_address";

    /// <summary>Asks whether a server has an account and is the one that was dialled. The password itself is told to nobody who hasn't proved it.</summary>
    /// <param name="tell">Gets <see cref="Proven"/>, or else what the server says, and null when it can't say yet.</param>
    internal static IEnumerator Prove(ServerRecord server, string uid, string password, Action<string?> tell)
    {
        string named = server.host;
        yield return DialNumber(server);
        string? verdict = null;
        foreach (string host in new[] { server.host, named }.Distinct().ToArray())         // whoever runs it may have told it its name
        {
            string question = Guid.NewGuid().ToString("N"), dialled = $"{server.protocol}://{host}";
            HttpAnswer answer = Services.Http.Send(HLServer.Quick(HttpCall.Post(server.Url("api/prove"))
                .Field("uid", Number(uid)).Field("question", question).Field("address", dialled)));
            yield return answer;
            var reply = new ServerReply(answer);
            verdict = answer.Status is 0 or 429 or >= 500 ? null : reply.Text("proof") == Proof(password, question, dialled) ? Proven : reply.Message;
            if (verdict != Elsewhere) break;
        }
        if (verdict != Proven) server.host = named;
        tell(verdict);
    }

    /// <summary>
    /// A computer at home knows its number, and not how others call it. So a name is looked up once, and what it meant then holds from now on: who has
    /// proved to be the right one stays the one that is asked. Behind the usual port of the web, a name may be one of several on the same computer.
    /// </summary>
    private static IEnumerator DialNumber(ServerRecord server)
    {
        if (!Uri.TryCreate(server.Url(""), UriKind.Absolute, out Uri? name) || name.Scheme != Uri.UriSchemeHttp || name.HostNameType != UriHostNameType.Dns
            || name.IsDefaultPort) yield break;
        Task<IPAddress[]> asked = Dns.GetHostAddressesAsync(name.Host, AddressFamily.InterNetwork);
        yield return Wait.For(() => asked.IsCompleted);
        if (asked is { IsCompletedSuccessfully: true, Result: [var address, ..] }) server.host = $"{address}:{name.Port}";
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
