namespace Strovia.Game.fight;

public partial class FrameData
{
    public static ref bool updateOnly => ref uiFrameManager.Match.updateOnly;
}
