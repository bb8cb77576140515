namespace Strovia.Game.stage;

public partial class RespawnPoint : Component
{
    public static RespawnPoint getClosest(Vec3 pos) => null;
}
