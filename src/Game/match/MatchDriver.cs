namespace Strovia.Game.match;

/// <summary>Passes on what a fight asks for to the match and the room.</summary>
internal sealed class MatchDriver : IMatchDriver
{
    public void FighterFell(GameObj who, bool bySuper) => uiFrameManager.onPlayerDie(who, bySuper);
    public void SendInput(string objectID, int frame, InputEvent happened) => Multi.sendInput(objectID, frame, happened);
    public bool Run(string command) => uiFrameManager.Run(command);
    public void TellAction(GameObj who, int state) => Multi.sendAction(who, state);
    public void TellMove(GameObj who) => Multi.sendActionMid(who);
    public void TellHealth(GameObj who, float change) => Multi.noteHealth(who, change);
    public void TellCrit(GameObj by, GameObj victim, Vec3 place, int element, float damage) => Multi.sendCrit(by, victim, place, element, damage);
}
