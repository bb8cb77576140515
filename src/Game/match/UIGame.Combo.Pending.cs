namespace Strovia.Game.match;

public partial class UIGame
{
    public static void showCombo(GameObj attacker, GameObj victim) { }
}
