namespace Strovia.Game.match;

public partial class netplayPulse : Component
{
    public static void updateDisplay() { }
    public static void clearPulse() { }
    public static void sendPulse() { }
    public static void receivePulse(int id, int sentFrame) { }
    public static void OnPlrLeft(int id) { }
}
