namespace Strovia.Game.fight;

public partial class GameObj
{
    public float getCharHeight() => 2;
}
