namespace Strovia.Game.fight;

public partial class FrameData
{
    public static string getSnapshotStr(int f) => "snapshot ";
}
