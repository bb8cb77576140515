namespace Strovia.Game.server;

public partial class HLAuth
{
    public static readonly int GAMEID = Global.isBeta ? 21 : 22;

    /// <summary>The signed-in account; empty for none.</summary>
    public static string uid() => Services.Prefs.Text(GAMEID + "user_id");
    /// <summary>Its password in the clear, for the server only.</summary>
    public static string password() => "";
    public static string getPlayerName(string uid) => "";
    public static void renameAccount(string uid, string name) => Global.playerName = name;
}
