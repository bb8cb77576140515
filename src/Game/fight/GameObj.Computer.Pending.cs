namespace Strovia.Game.fight;

public partial class GameObj
{
    /// <summary>How readily a computer fighter blocks by itself.</summary>
    public float aiBlockRatio() => 0.5f;
    public bool isDashAtk(GameObj objAttack) => false;
}
