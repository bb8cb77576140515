using Strovia.Tests.fight;
using static Strovia.Game.fight.GameObj;

namespace Strovia.Tests.stage;

/// <summary>Whatever an arena does to two who are in the middle of a throw, both can fight on.</summary>
public class CaughtTests
{
    private const int LongEnough = 900, Health = 1000;

    [Theory]
    [InlineData(4, 1385, -7, 0)]                // a train
    [InlineData(5, 1190, 0, 3.4f)]              // the ship
    [InlineData(9, 435, 0.8f, 0)]               // falling cars
    [InlineData(13, 300, 0.8f, 1)]              // both portals
    [InlineData(13, 300, 7.5f, 3.4f)]
    [InlineData(14, 300, 1, 0)]                 // the giant's fire
    [InlineData(17, 300, -7, 0)]                // the cannon has the thrower, or his victim
    [InlineData(17, 300, -8, 0)]
    [InlineData(18, 300, -8, 0)]                // the belt and its machine
    public void BothComeOutOfAThrow(int arena, int frame, float x, float y)
    {
        foreach ((string fighter, string clip) in WallTests.Throws)
            foreach (bool right in (bool[])[true, false])
            {
                var pit = new Pit(arena: arena);
                (Global.form, Global.stageID) = (FightForm.Story, 1);
                Player thrower = pit.Add(fighter, 1, 3, 4), victim = pit.Add("Steve", 2, 4, 4);
                Global.gameFrame = frame;
                foreach (Player p in (Player[])[thrower, victim])
                {
                    p.setState(p.defaultState);
                    (p.Place, p.hp, p.maxHP) = (new(x, y), Health, Health);
                }
                thrower.Face(right);
                thrower.grabAnim = clip;
                victim.onGrab(thrower, true);
                string how = $"{fighter}'s {clip} to the {(right ? "right" : "left")}";
                bool isHeld = true, areFree = false;
                for (int f = 0; f < LongEnough && !areFree; f++)
                {
                    pit.Run();
                    isHeld &= victim.state is ST_GRABBED or ST_VICTIMFLY;
                    Assert.True(isHeld || victim.state != ST_VICTIMFLY, $"{how}: he had got away and is fetched back.");
                    areFree = f > 5 && thrower.isNeutral() && victim.isNeutral() && thrower.isGrounded() && victim.isGrounded();
                }
                Assert.True(areFree, $"{how}: they stay in {thrower.state} at {thrower.Place} and {victim.state} at {victim.Place}.");
            }
    }
}
