namespace Strovia.Game.frontend;

/// <summary>Shows the panels of a cutscene one after the other, and knows by its name where the player goes then.</summary>
public sealed partial class uiCutscene : Component
{
    /// <summary>The cutscene that started last.</summary>
    public static uiCutscene instance;
    /// <summary>Number of the panel that is shown.</summary>
    public static int sceneID;
    /// <summary>The stage for which a cutscene was shown last: its intro isn't shown twice in a row.</summary>
    public static int prevStageID;

    /// <summary>Shows a panel; without one of that number the show is over.</summary>
    public static void showScene(int s) => throw new NotImplementedException();
    public void btnNext() => throw new NotImplementedException();
    public void btnBack() => throw new NotImplementedException();
}
