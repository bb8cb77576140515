namespace Strovia.Game.fight;

/// <summary>
/// The nine inputs of a fighter, each a frame stamp: F while it is held since frame F, -F after its release, -1 when cleared.
/// They change only when the events of a game frame are applied.
/// </summary>
public partial class HolCtrl : Component
{
    public const int CTRL_CKEYS1 = 1, CTRL_CKEYS2 = 2, CTRL_TOUCH = 3;

    /// <summary>Where the events come from: 0 nowhere (computer or remote fighter), or one of the CTRL_ values.</summary>
    public int ctrlType;
    public int kLeft = -1, kRight = -1, kUp = -1, kDown = -1, btnA = -1, btnB = -1, btnX = -1, btnY = -1, btnS = -1;

    /// <summary>The fighter that these inputs steer; its identity names the log.</summary>
    public GameObj objTarget;

    /// <summary>Sends a press or release of one input on its way: it comes back into the log through the message layer.</summary>
    public void addInput(int frame, string name, int value) => throw new NotImplementedException();
    /// <summary>Stores an event that arrived, such as "btnA 1234".</summary>
    public void addInput(int frame, string text) => throw new NotImplementedException();
    /// <summary>Applies the current game frame's events of all fighters.</summary>
    public static void doFramesAll() => throw new NotImplementedException();
    public void doFrame() => throw new NotImplementedException();
    public void processInput(string text) => throw new NotImplementedException();
    public void init() => throw new NotImplementedException();
    public void clearKeys() => throw new NotImplementedException();
    public static void clearAllInputs() => throw new NotImplementedException();
    /// <summary>Forgets all logs, but not those that living fighters hold.</summary>
    public static void clearInputsAll() => throw new NotImplementedException();

    public int GetBtnAFrame() => PressFrame(btnA);
    public int GetBtnBFrame() => PressFrame(btnB);
    public int GetBtnXFrame() => PressFrame(btnX);
    public int GetBtnYFrame() => PressFrame(btnY);
    public int GetBtnSFrame() => PressFrame(btnS);

    public static bool isAnyKeyboardPressed()
    {
        foreach (string key in (ReadOnlySpan<string>)["A", "D", "W", "S", "Q", "E", "N", "M", "H", "J", "K", "Up", "Down", "Left", "Right"])
            if (Services.Input.KeyHeld(key)) return true;
        return false;
    }

    /// <summary>The frame of the last press; stamps of a match's first 19 frames count as none.</summary>
    private static int PressFrame(int value) => Math.Abs(value) >= 20 ? Math.Abs(value) : -20;
}
