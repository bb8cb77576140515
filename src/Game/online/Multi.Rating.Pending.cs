namespace Strovia.Game.online;

public partial class Multi
{
    public static int getElo(int pid) => 0;
    public static string getName(int pid) => "";
    /// <summary>Milliseconds to a player and back.</summary>
    public static int getPing(int pid) => 0;
    /// <summary>The same as the player's card says.</summary>
    public static int getPingSync(int pid) => 0;
}
