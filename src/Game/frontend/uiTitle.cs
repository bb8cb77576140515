namespace Strovia.Game.frontend;

/// <summary>The main menu: from here every mode begins, and every way back ends here.</summary>
public sealed partial class uiTitle : Component
{
    /// <summary>The open title screen.</summary>
    public static uiTitle instance;
    /// <summary>Difficulty chosen here, 0 to 2; kept on this device.</summary>
    public static int selectedDiffID;
    /// <summary>An online mode was chosen since the program started.</summary>
    public static bool isFusion;
    /// <summary>A link asked for the advert of a fighter while no title was open: the next one shows it.</summary>
    public static bool showEvent1, showEvent2, showEvent3;

    /// <summary>The player is on his way to another screen.</summary>
    public bool isNavigatingAway { get; private set; }

    public static void UpdateDisplay() { }
}
