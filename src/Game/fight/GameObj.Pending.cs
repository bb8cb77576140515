namespace Strovia.Game.fight;

public partial class GameObj
{
    public GameObj getClosestEnemy() => getClosestPlr();
    public bool isWhiff() => state is ST_JUMPATK or ST_ATTACK or ST_LOWATTACK;
    public bool isVulnerable() => false;
}
