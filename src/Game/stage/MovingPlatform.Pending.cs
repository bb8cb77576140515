namespace Strovia.Game.stage;

public partial class MovingPlatform : GameObj
{
    public static readonly List<MovingPlatform> list = [];
    public static Vec3 getGroundPosAll(Vec3 position) => new(0, -3, 0);
}
