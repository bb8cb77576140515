namespace Strovia.Game.online;

/// <summary>
/// Everything that the players of a room tell each other goes through here. Without a room an input or a command comes straight
/// back to the fight, and the rest does nothing.
/// </summary>
public partial class Multi : Component
{
    public static Multi instance;

    public override void OnStart() => instance = this;

    public static void sendInput(string objID, int frame, string s) => receiveInputLocal(0, objID, frame, s);
    public static void sendCmd(int frame, string s) => receiveCmd(frame, s);

    public static void receiveInputLocal(int photonPlrID, string objID, int frame, string s) => throw new NotImplementedException();
    public static void receiveCmd(int frameSent, string s) => throw new NotImplementedException();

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
    public static void sendGameState(GameState gs) { }
    public void sendGameStatus() { }
}
