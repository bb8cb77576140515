namespace Strovia.Game.fight;

public partial class FrameData
{
    /// <summary>Runs the fighter's move script for his current state and frame.</summary>
    public static void doState(Player p) => throw new NotImplementedException();
}
