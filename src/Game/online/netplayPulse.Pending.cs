namespace Strovia.Game.online;

public partial class netplayPulse : Component
{
    public static void clearPulse() { }
    public static void OnPlrLeft(int plrID) { }
}
