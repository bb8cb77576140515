namespace Strovia.Game.ui;

/// <summary>The one way from a screen to the next: a curtain closes, the screens change places behind it, the curtain opens.</summary>
public sealed partial class uiFade : Component
{
    /// <summary>The running transition, or none.</summary>
    public static uiFade instance;

    /// <summary>Loads screen <paramref name="s"/> and takes <paramref name="objDstry"/> away. False when another transition still runs: then nothing happens.</summary>
    public static bool fadeAndLoad(string s, Node objDstry) => fadeAndLoad(s, null, objDstry, null, null, null);

    public static bool fadeAndLoad(string s, string s2, Node objDstry, Node objDstry2, Canvas canvHide, Canvas canvShow) => throw new NotImplementedException();

    /// <summary>Only opens the curtain.</summary>
    public static void fadeIn() => throw new NotImplementedException();
}
