namespace Strovia.Game.online;

/// <summary>
/// Everything that the players of a room tell each other goes through here. Without a room an input or a command comes straight
/// back to the fight, and the rest does nothing.
/// </summary>
public partial class Multi : Component
{
    private const int FutureLimit = 1000;

    public static Multi instance;

    public override void OnCreate() => instance = this;

    public static void sendInput(string objID, int frame, string s) => receiveInputLocal(Global.GetPhotonPlrID(), objID, frame, s);
    public static void sendCmd(int frame, string s) => receiveCmd(frame, s);

    /// <summary>An input arrives for a fighter, the player's own included.</summary>
    public static void receiveInputLocal(int photonPlrID, string objID, int frame, string s)
    {
        if (!Exists(instance) || uiFrameManager.interuptMatch) return;
        if (frame > Global.gameFrame + FutureLimit)
        {
            Outside.Match.Log($"{Global.gameFrame} ignore input from future {frame}");
            return;
        }
        if (GameObj.objectMap.TryGetValue(objID, out GameObj obj) && Exists(obj)) obj.node.Get<HolCtrl>()?.addInput(frame, s);
        if (!Global.isStoryOrCoop()) uiFrameManager.onLateInput(frame);
    }

    public static void receiveCmd(int frameSent, string s)
    {
        if (!Exists(instance)) return;
        if (frameSent == -1 || Global.isAsync || uiFrameManager.state != uiFrameManager.ST_CHALLENGER) FrameData.processCmd(s, "");
    }

    public static void sendAction(GameObj obj, int state) { }
    public static void sendActionMid(GameObj obj) { }
    public static void sendCrit(GameObj objAttack, GameObj objHurt, Vec3 hitPos, int element, float dmg) { }
    public static void sendMsg(string s) { }
    public static void sendRift() { }
    public static void sendJumpStart() { }
    public static void sendStartPVP() { }
    public static void sendMatchID(string s) { }
    public static void sendJoinCoop() { }
    public static void sendJoinPVP() { }
    public static void sendGameState(in GameState gs) { }
    public void sendGameStatus() { }
}
