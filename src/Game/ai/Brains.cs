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
        [AI_BALORSPAWN] = BalorSpawnBrain.Step,
        [AI_ZIDIDEZODO] = new CosmoBrain().Step,
        [AI_COSMO] = new CosmoBrain().Step,
        [AI_BEADLE] = HoverBrain.Step,
        [AI_DELIVER] = HoverBrain.Step,
        [AI_CALCULATOR] = new CalculatorBrain().Step,
        [AI_DAMIEN] = new DamienBrain().Step,
        [AI_VOODOO] = new VoodooBrain().Step,
        [AI_CROW] = new CrowBrain().Step,
        [AI_BALOR] = new BalorBrain().Step,
        [AI_FASTGRAB] = new FastGrabBrain().Step,
        [AI_PRESSURE] = new PressureBrain().Step,
        [AI_GRAPPLER] = new GrapplerBrain().Step,
        [AI_DUB] = new DubBrain().Step,
        [AI_NAMELESS] = new NamelessBrain().Step,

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

        // Phases of bosses
        [AI_CALCFLY] = CalculatorPhases.Fly,
        [AI_CALCCOMBINE] = CalculatorPhases.Land,
        [AI_CALCCOMBINE2] = CalculatorPhases.Combine,
        [AI_CALCCOMBINEOTHERS] = CalculatorPhases.Join,
        [AI_HIDE] = CalculatorPhases.Hide,
        [AI_NAMELESSFLOAT] = NamelessFloat.Step,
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
