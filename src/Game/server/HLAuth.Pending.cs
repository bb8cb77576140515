namespace Strovia.Game.server;

public partial class HLAuth
{
    public static readonly int GAMEID = Global.isBeta ? 21 : 22;

    /// <summary>The signed-in account; empty for none.</summary>
    public static string uid() => Services.Prefs.Text(GAMEID + "user_id");
    /// <summary>What the server knows this session by; empty without one.</summary>
    public static string token() => Services.Prefs.Text(GAMEID + "token");

    /// <summary>
    /// A player without a server has an account that only this device knows. It has no password, so a real one is made when the server can
    /// be reached; that one must take over what the guest has.
    /// </summary>
    public static void PlayAsGuest()
    {
        if (uid() != "") return;
        Services.Prefs.Set(GAMEID + "user_id", "0");
        Global.SavePlayerPrefs();
    }

    /// <summary>Its password in the clear, for the server only.</summary>
    public static string password() => "";
    public static string getPlayerName(string uid) => "";
    public static void renameAccount(string uid, string name) => Global.playerName = name;
}
