namespace Strovia.Game.fight;

public partial class FrameData
{
    /// <summary>A move script runs again only to rebuild its boxes: nothing sounds.</summary>
    public static bool updateOnly;
}
