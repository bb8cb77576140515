namespace Strovia.Game.fight;

public partial class FrameData
{
    public static readonly List<FrameData> snaps = [];

    public static void snapFramesAll() { }
}
