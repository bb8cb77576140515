namespace Strovia.Game.ui;

/// <summary>A hint for beginners: gone once the player has got beyond the first floors.</summary>
public sealed class NoobHint : Component
{
    private const int LastStage = 10;

    public static bool IsNeeded => Global.unlockedStageID[0] <= LastStage && Global.unlockedStageID[1] <= LastStage;

    public override void OnStart()
    {
        if (!IsNeeded) node.Active = false;
    }
}
