namespace Strovia.Game.stage;

public partial class GameCamera : Component
{
    public static GameCamera instance;
    public static int shakeFrame = -1;
}
