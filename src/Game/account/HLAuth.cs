using System.Globalization;

namespace Strovia.Game.account;

/// <summary>Who plays on this device: his account, how he signs in, and all accounts that were ever used here.</summary>
public sealed partial class HLAuth : Component
{
    public static readonly int GAMEID = DeviceSettings.GameID;
    public static readonly string KEY_TOKEN = GAMEID + "token", KEY_UID = DeviceSettings.UserKey, KEY_PW = GAMEID + "user_password",
        KEY_PROFILES = GAMEID + "profiles", KEY_FLAG = GAMEID + "user_flag";
    /// <summary>Where the player was before he came to a server that is new to him.</summary>
    internal static readonly string KEY_LEFT = GAMEID + "left_server";
    internal static readonly string[] credentials = [KEY_UID, KEY_TOKEN, KEY_PW, KEY_PROFILES, KEY_FLAG];

    /// <summary>What a player without an account is called.</summary>
    private const string GuestUid = "0";

    /// <summary>The signed-in account, as this device files it; empty for none. For its server it is <see cref="Number"/>.</summary>
    public static string uid() => Global.Device.uid;

    /// <summary>An account's number at its server.</summary>
    public static string Number(string uid) => uid.Split('@')[0];

    /// <summary>
    /// Under which name a new account is filed here. Two servers may give the same number, one of them on purpose: nobody's things may be taken for
    /// those of the other, so the later one has another name.
    /// </summary>
    private static string Filed(string number)
    {
        string name = number;
        for (int servers = 2; Services.Prefs.Has(FileBasedPrefs.getPlayerPrefKey(name)); servers++) name = $"{number}@{servers}";
        return name;
    }

    /// <summary>What the server knows this session by; empty without one.</summary>
    public static string token() => Global.Server.isDoubted ? "" : Secrets.Read(KEY_TOKEN);
    /// <summary>The account's password in the clear, for the server only.</summary>
    public static string password() => Secrets.Read(KEY_PW);

    /// <summary>There is a password, and the key to it is another's: settings and key come from different copies of the folder.</summary>
    private static bool IsLocked => password() == "" && Services.Prefs.Text(KEY_PW) != "";

    /// <summary>Plays on this device only. Whatever he gains goes into his first real account.</summary>
    private static bool IsGuest => uid() != "" && password() == "";

    public override void OnStart()
    {
        node.Add<HLAuthiOS>();
        node.Add<HLAuthAndroid>();
        StartRoutine(PerformLogin());
    }

    public override void OnDestroy() => HangUp();

    /// <summary>
    /// A player without a server has an account that only this device knows. It has no password, so a real one is made when the server can
    /// be reached.
    /// </summary>
    public static void PlayAsGuest()
    {
        if (uid() != "") return;
        Services.Prefs.Set(KEY_UID, GuestUid);
        Global.SavePlayerPrefs();
    }

    // ---- Credentials ----

    /// <summary>Another account: a session is asked for with its password.</summary>
    public static void setAccountLogin(string uid, string password)
    {
        setAccountLogin(uid, password, "");
        setState(STATE.SOCKET_PW_CONNECT);
    }

    public static void setAccountLogin(string uid, string password, string token)
    {
        if (uid != HLAuth.uid()) HangUp();
        Secrets.Write(KEY_TOKEN, token);
        Services.Prefs.Set(KEY_UID, uid);
        Secrets.Write(KEY_PW, password);
        Global.SavePlayerPrefs();
    }

    /// <summary>The account stays: its password brings another session.</summary>
    public static void LoginReset()
    {
        Secrets.Write(KEY_TOKEN, "");
        Global.SavePlayerPrefs();
        setState(STATE.SOCKET_PW_CONNECT);
    }

    /// <summary>What the server may know of the device: nothing that names its owner.</summary>
    public static string getDeviceMeta() => string.Create(CultureInfo.InvariantCulture,
        $"udid:{Services.Device.InstallationId},model:,platform:{Environment.OSVersion.Platform},"
        + $"name:,type:Desktop,id:strovia,installerName:,productName:Strovia");
}
