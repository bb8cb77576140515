namespace Strovia.Game.fight;

public partial class HolCtrl : Component
{
    /// <summary>
    /// local input source: 0 none (computer-controlled or remote fighter), CTRL_CKEYS1 1 first local device player, CTRL_CKEYS2 2
    /// second local device player, CTRL_TOUCH 3 on-screen touch pad. Set by the spawners (1 for the local player's fighter, 2 for
    /// the opponents of a training match), by the touch pad (3) and by the fight screen when the computer takes over the local
    /// fighter (0)
    /// </summary>
    public int ctrlType;
    /// <summary>The nine input values</summary>
    public int kLeft;
    public int kRight;
    public int kUp;
    public int kDown;
    public int btnA;
    public int btnB;
    public int btnX;
    public int btnY;
    public int btnS;
    /// <summary>
    /// device sampling's own record of whether the input was held at the last sampling, used to detect press and release edges; not
    /// part of the simulation
    /// </summary>
    public bool pressLeft;
    public bool pressRight;
    public bool pressUp;
    public bool pressDown;
    public bool pressA;
    public bool pressB;
    public bool pressX;
    public bool pressY;
    public bool pressS;
    /// <summary>This fighter's input log</summary>
    public Dictionary<string, string> inputs = [];
    /// <summary>The fight object on the same engine object, found on creation; its objectID names the log</summary>
    public GameObj objTarget;
}
