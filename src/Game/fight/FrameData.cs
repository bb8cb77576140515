namespace Strovia.Game.fight;

public partial class FrameData
{
    /// <summary>Set while a move script runs only to put its boxes back: it may place boxes, poses and values, and nothing may happen.</summary>
    public static bool updateOnly;
}
