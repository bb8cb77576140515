using Strovia.Game.movescripts;
using Strovia.Tests.fight;
using static Strovia.Game.fight.GameObj;

namespace Strovia.Tests.stage;

/// <summary>Whatever a hazard does to two fighters during a throw, both can continue to fight.</summary>
public class HazardThrowTests
{
    private const int MaxFrames = 900, TestHP = 1000;

    private static readonly (string Fighter, string Throw)[] throws =
        [.. SpriteSheets.FighterIds.Where(id => !id.Contains('_') && MoveScripts.Get(GetCharNo(id)) != null)
            .SelectMany(id => MoveScripts.Get(GetCharNo(id))!.Analysis.Throws.Select(t => (id, t.Clip)))];

    [Theory]
    [InlineData(4, 1385, -7, 0)]
    [InlineData(5, 1190, 0, 3.4f)]
    [InlineData(9, 435, 0.8f, 0)]
    [InlineData(13, 300, 0.8f, 1)]
    [InlineData(13, 300, 7.5f, 3.4f)]
    [InlineData(14, 300, 1, 0)]
    [InlineData(17, 300, -7, 0)]
    [InlineData(17, 300, -8, 0)]
    [InlineData(18, 300, -8, 0)]
    public void BothFightersRecoverFromAThrowInAHazard(int arena, int frame, float x, float y)
    {
        var failures = new List<string>();
        for (int i = 0; i < throws.Length; i++)
            foreach (bool isFacingRight in (bool[])[true, false])
            {
                var testArena = new TestArena(arena: arena);
                Global.mode = GameMode.Story;
                Global.stageID = 1;
                Player thrower = testArena.Add(throws[i].Fighter, 1, 3, 4), victim = testArena.Add("Steve", 2, 4, 4);
                Global.gameFrame = frame;
                foreach (Player fighter in (Player[])[thrower, victim])
                {
                    fighter.setState(fighter.defaultState);
                    (fighter.Position, fighter.hp, fighter.maxHP) = (new(x, y), TestHP, TestHP);
                }
                thrower.SetFacingRight(isFacingRight);
                thrower.grabAnim = throws[i].Throw;
                victim.onGrab(thrower, true);
                bool hasRecovered = false, isInThrow = true, isThrownAgain = false;
                for (int frameIndex = 0; frameIndex < MaxFrames && !hasRecovered; frameIndex++)
                {
                    testArena.Run();
                    isThrownAgain |= !isInThrow && victim.state == ST_VICTIMFLY;
                    isInThrow &= victim.state is ST_GRABBED or ST_VICTIMFLY;
                    hasRecovered = frameIndex > 5 && thrower.isNeutral() && victim.isNeutral() && thrower.isGrounded() && victim.isGrounded();
                }
                if (!hasRecovered || isThrownAgain)
                    failures.Add($"{throws[i]} {isFacingRight}: thrower {thrower.state} f{thrower.stateFrame} {thrower.Position} "
                        + $"holds {thrower.objGrabbed?.node.Name}, victim {victim.state} f{victim.stateFrame} {victim.Position} thrown again {isThrownAgain}");
            }
        Assert.True(failures.Count == 0, $"{failures.Count} of {throws.Length * 2}\n" + string.Join("\n", failures.Take(25)));
    }
}
