namespace Strovia.Game.core;

/// <summary>How this device is set; kept in the preferences by the record.</summary>
public partial class Global
{
    public static bool hasSound = true;
    public static bool hasMusic = true;
    /// <summary>Volumes from 0 to 1.</summary>
    public static float musicVolume = 0.7f;
    public static float sfxVolume = 1;

    /// <summary>1 is a floating joystick, anything else a fixed pad.</summary>
    public static int btnStyle;
    /// <summary>Scale of the touch buttons.</summary>
    public static float btnSize;
    /// <summary>Arrangement of the touch buttons, 1 or 2.</summary>
    public static int btnLayout;
    /// <summary>Pictures a second, 30 or 60.</summary>
    public static int qualityLevel;

    public static bool isGamepadNeutral = true;
    /// <summary>1 or 2, or 3 for an arcade stick.</summary>
    public static int gamepadLayout = 1;
    /// <summary>Order of the four face buttons, 1 or 2.</summary>
    public static int gamepadABXYBAYX = 1;

    public static bool isArcadeStick(int controllerPlayerID) => Services.Input.Ready && gamepadLayout == 3;

    /// <summary>Font that the player's language asks for by the term "font"; null for the usual one.</summary>
    public static string GetCurrentLanguageFont() => Services.Locale.Has("font") ? Services.Locale.Text("font") : null;
}
