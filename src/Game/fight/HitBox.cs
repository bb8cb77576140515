namespace Strovia.Game.fight;

public partial class HitBox : Component
{
    public GameObj objAttack;
    public int endFrame, startFrame;
    public static readonly List<HitBox> list = [];
    public static bool isShow;
}
