namespace Strovia.Game.stage;

public partial class MovingPlatform : GameObj
{
    public static readonly List<MovingPlatform> list = [];
    public static MovingPlatform instance;

    public static Vec3 getGroundPosAll(Vec3 position) => new(0, -3, 0);
    public static bool isGroundedAll(Vec3 pos) => false;
}
