using Strovia.Game.ai;
using Strovia.Game.movescripts;
using Strovia.Tests.fight;
using static Strovia.Game.fight.GameObj;

namespace Strovia.Tests.stage;

/// <summary>Neither thrown nor summoned fighters get behind the side walls of an arena.</summary>
public class WallTests
{
    /// <summary>Each arena tests one in so many throws; over all arenas each throw is tested more than once.</summary>
    private const int ThrowStride = 10;
    private const int MaxThrowFrames = 400, MaxFlightFrames = 150, TestHP = 1000, MaxLandingDamage = 30;

    private static readonly (string Fighter, string Throw)[] throws =
        [.. SpriteSheets.FighterIds.Where(id => !id.Contains('_') && MoveScripts.Get(GetCharNo(id)) != null)
            .SelectMany(id => MoveScripts.Get(GetCharNo(id))!.Analysis.Throws.Select(t => (id, t.Clip)))];

    private const float FarX = 100;
    /// <summary>Machines throw everybody back before the walls.</summary>
    private const int CargoBay = 18;

    private static float GetWallX(int sideSign) => StageGeometry.Current.ClampToWalls(new(FarX * sideSign, 0)).x;

    private static Vec3 GetGround(float x) => Common.getGroundPos(new(x, 1.5f), 9);

    /// <summary>Places close to the walls, facing each way. None in an open arena, and where nobody gets to the walls.</summary>
    private static (float X, bool IsFacingRight)[] GetPlacesAtWalls(int arena)
    {
        _ = new TestArena(arena: arena);
        return [.. from sideSign in (int[])[-1, 1] where GetWallX(sideSign) != FarX * sideSign && arena != CargoBay
            from isFacingRight in (bool[])[true, false] select (GetWallX(sideSign) - 0.3f * sideSign, isFacingRight)];
    }

    [Theory, MemberData(nameof(ArenaBuilderTests.ArenaIDs), MemberType = typeof(ArenaBuilderTests))]
    public void NobodyIsThrownThroughAWall(int arena)
    {
        (float, bool)[] placesAtWalls = GetPlacesAtWalls(arena);
        for (int i = arena % ThrowStride; placesAtWalls.Length > 0 && i < throws.Length; i += ThrowStride)
        {
            var testArena = new TestArena(arena: arena);
            Player thrower = testArena.Add(throws[i].Fighter, 1, 0), victim = testArena.Add("Steve", 2, 2);
            foreach ((float x, bool isFacingRight) in placesAtWalls)
            {
                foreach (Player fighter in (Player[])[thrower, victim])
                {
                    fighter.setState(fighter.defaultState);
                    (fighter.Position, fighter.hp, fighter.maxHP) = (GetGround(x), TestHP, TestHP);
                }
                thrower.SetFacingRight(isFacingRight);
                thrower.grabAnim = throws[i].Throw;
                victim.onGrab(thrower, true);
                string caseText = $"{throws[i]} in arena {arena} at {x:0.0}, facing {(isFacingRight ? "right" : "left")}";
                for (int frameIndex = 0; victim.state != ST_VICTIMFLY && frameIndex < MaxThrowFrames; frameIndex++) testArena.Run();
                Assert.True(victim.state == ST_VICTIMFLY, $"{caseText}: the victim isn't thrown but stays in state {victim.state}.");
                float expectedHP = victim.hp;
                for (int frameIndex = 0; victim.state == ST_VICTIMFLY && frameIndex < MaxFlightFrames; frameIndex++)
                {
                    testArena.Run();
                    Assert.True(Math.Abs(victim.Position.x) <= GetWallX(1), $"{caseText}: the victim is at {victim.Position}.");
                    if (Pits.IsAt(victim.Position)) expectedHP = 0;    // falling into a pit is allowed
                }
                Assert.True(victim.hp > expectedHP - MaxLandingDamage, $"{caseText}: the victim fell out and lost {expectedHP - victim.hp}.");
            }
        }
    }

    [Theory, MemberData(nameof(ArenaBuilderTests.ArenaIDs), MemberType = typeof(ArenaBuilderTests))]
    public void FightersSummonedAtAWallAppearInsideTheArena(int arena)
    {
        (float, bool)[] placesAtWalls = GetPlacesAtWalls(arena);
        foreach (string id in (string[])["Balor", "Clementine", "Messenger", "Shadow", ""])
            foreach ((float x, bool isFacingRight) in placesAtWalls)
            {
                var testArena = new TestArena(arena: arena);
                Global.mode = GameMode.Story;
                Player summoner = testArena.Add(id == "" ? "Steve" : id, 1, x, GetGround(x).y), foe = testArena.Add("Steve", 2, -x, GetGround(-x).y);
                summoner.SetFacingRight(isFacingRight);
                if (id == "") World.Instantiate("pickup3", Global.rootRoom, summoner.Position)!.Get<Pickup>()!.doPickup(summoner);
                else summoner.setState(ST_SUPER);
                for (int f = 0; f < 100; f++)
                {
                    testArena.Run();
                    (foe.hp, foe.maxHP) = (TestHP, TestHP);
                }
                GameObj[] summonedFighters = [.. fighterList.Where(f => f.isSpawn())];
                string caseText = $"{id} summons in arena {arena} at {x:0.0}, facing {(isFacingRight ? "right" : "left")}";
                Assert.True(summonedFighters.Length > 0, $"{caseText}: no fighter appeared.");
                Assert.All(summonedFighters, c => Assert.True(c.hp == c.maxHP && Math.Abs(c.Position.x) <= GetWallX(1) && c.Position.y > -0.1f,
                    $"{caseText}: {c.node.Name} is at {c.Position} with {c.hp} of {c.maxHP}."));
            }
    }
}
