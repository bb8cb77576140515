namespace Strovia.Game.stage;

public partial class StageManager : Component
{
    public static void OnRoundStart() { }
    public static void OnPlrLoad(Player p) { }
}
