namespace Strovia.Game.stage;

public partial class ItemTV : GameObj
{
    public static Node SpawnTV() => null;
    public static Vec3 RndValidPos(float distX, float maxHeight, bool isGrounded) => default;
}
