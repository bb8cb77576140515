namespace Strovia.Game.fight;

public partial class FrameData
{
    /// <summary>Runs the fighter's move script for his current state and frame; nothing on the frame of a state change.</summary>
    public static void doState(Player p)
    {
        if (p.stateFrame < 1) return;
        if (p.isHurtState(p.state)) setHurtBox(p, 0, 1.5f, 1.5f, 2.5f);
        MoveScripts.Of(p.charNo)?.Play(p);
    }
}
