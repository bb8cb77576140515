namespace Strovia.Game.fight;

public partial class HurtBox : Component
{
    public GameObj objHurt;
    public int endFrame, startFrame;
    public static readonly List<HurtBox> list = [];
    public static bool isShow;
}
