using static Strovia.Game.fight.GameObj;

namespace Strovia.Game.ai;

/// <summary>
/// What a computer fighter does in each of his states: the one table from state to behaviour. He comes back to his brain after every
/// move; phases are what needs more than one frame between a decision and a move.
/// </summary>
public static class Brains
{
    private static readonly BasicBrain basic = new();

    private static readonly Dictionary<int, Action<Player>> behaviours = new()
    {
        // Brains
        [AI_BASIC] = basic.Step,

        // Phases that all brains share
        [AI_ANTIAIRTRICKY] = Phases.SlipBelow,
        [AI_JUMPX] = SkillJumps.Step,
        [AI_JUMPY] = SkillJumps.Step,
        [AI_DOUBLEJUMPX] = SkillJumps.Step,
        [AI_DOUBLEJUMPY] = SkillJumps.Step,
        [AI_JUMPSUPER] = SkillJumps.Step,
        [AI_JUMPFWD] = Jumps.Step,
        [AI_JUMPNEUTRAL] = Jumps.Step,
        [AI_JUMPBACK] = Jumps.Step,
        [AI_DOUBLEJUMPFWD] = Jumps.Step,
        [AI_DOUBLEJUMPNEUTRAL] = Jumps.Step,
        [AI_WHIFFGRAB] = Phases.Punish,
        [AI_WHIFFPUNISH] = Phases.Punish,
        [AI_SETUP] = Phases.SetUp,
        [AI_COOPWAIT] = Phases.WaitForTeam,
    };

    /// <summary>One game frame of a computer fighter. A state that nobody has written yet is played by the basic brain.</summary>
    public static void Step(Player p)
    {
        if (!behaviours.TryGetValue(p.state, out Action<Player> behaviour))
        {
            Outside.Match.Log($"no behaviour for computer state {p.state}: {p.node.Name} uses the basic brain");
            behaviours[p.state] = behaviour = basic.Step;
        }
        behaviour(p);
    }
}
