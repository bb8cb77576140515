namespace Strovia.Game.stage;

public partial class CameraArea : Component
{
    public static CameraArea instance;

    public void doFrame() { }
    public static void snap() { }
}
