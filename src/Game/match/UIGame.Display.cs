namespace Strovia.Game.match;

public partial class UIGame
{
    public static void UpdateDisplay() { }
    public static void clearLog() { }
    public static void updateBossBar() { }
    public static void updateTimer() { }
    public static void showCombo(GameObj objAttack, GameObj objHurt) { }
    public static void showCombo(int val, float dmg, int teamID) { }
}
