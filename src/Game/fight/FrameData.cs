namespace Strovia.Game.fight;

/// <summary>
/// The building blocks of move scripts: boxes that are active for some frames, and poses. Frames count from the start of the state, 1
/// being the first.
/// </summary>
public partial class FrameData
{
    /// <summary>The fighters whom the bosses Shadow and Nameless summon; their own scripts name them.</summary>
    public static string[] shadowBossSpawns => MoveScripts.Get(GameObj.CH_SHADOW)!.BossSpawns;
    public static string[] namelessBossSpawns => MoveScripts.Get(GameObj.CH_NAMELESS)!.BossSpawns;

    /// <summary>Set while scripts run only to place boxes again: nothing is spawned, heard or thrown.</summary>
    public static ref bool updateOnly => ref Global.Match.updateOnly;

    /// <summary>Runs the fighter's move script for his current state and frame; nothing on the frame of a state change.</summary>
    public static void doState(Player p)
    {
        if (p.stateFrame < 1) return;
        if (p.isHurtState(p.state)) setHurtBox(p, 0, 1.5f, 1.5f, 2.5f);
        MoveScripts.Get(p.charNo)?.PlayFrame(p);
    }
}
