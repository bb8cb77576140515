using Strovia.Game.match;
using Strovia.Game.stage;
using static Strovia.Game.fight.GameObj;

namespace Strovia.Tests.ai;

/// <summary>Whole fights between computer fighters.</summary>
public class ComputerFightTests
{
    private const int PitArena = 17, TieredArena = 2;

    /// <summary>The stage's own opponents when none are named.</summary>
    private static void Begin(int stage, string fighter, string? opponent = null, int? arena = null, int seed = 7, int difficulty = 1)
    {
        World.Reset();
        Outside.Match = new match.RecordedOutside();
        new FightSetup(FightForm.Story, stage, fighter) { Opponents = opponent == null ? null : [opponent], Arena = arena, Seed = seed, Difficulty = difficulty }.Start();
        while (uiFrameManager.state != uiFrameManager.ST_GAME) World.Step();
        foreach (GameObj f in fighterList)
        {
            f.isAI = true;
            f.defaultState = f.info.aiStates[0];
        }
    }

    [Fact]
    public void EverybodyFightsNobodyFreezesNobodyIsLost()
    {
        string[] notOnFoot = ["Beadle", "Deliveron"];
        string[] all = [.. Templates.Names.Where(n => n.StartsWith("char", StringComparison.Ordinal) && !n.Contains('_') && GetCharNo(n) > 0
            && Game.movescripts.MoveScripts.Of(GetCharNo(n)) != null && Templates.Load(n) is { IsFightObject: false }).Select(n => n[4..])];
        foreach (string id in all.Except(notOnFoot))
        {
            Begin(1, "Steve", id, TieredArena);
            GameObj foe = fighterList[0], me = fighterList[1];
            int hits = 0, still = 0;
            (Vec3, int, float) last = default;
            for (int i = 0; i < 1000 && World.Exists(me); i++)
            {
                World.Step();
                if (foe.hp < foe.maxHP) hits++;
                foe.hp = foe.maxHP;
                me.hp = me.maxHP;
                var now = (me.Place, me.state, me.animTime);
                still = now == last && me.shakeFrame == 0 ? still + 1 : 0;
                last = now;
                Assert.True(still < 100, $"{id} is frozen in state {me.state}.");
                Assert.True(me.Place.y > -1 && Math.Abs(me.Place.x) < 12, $"{id} has left the arena in state {me.state}.");
            }
            Assert.True(hits > 0, $"{id} never hit anybody.");
        }
        FightSetup.End();
    }

    [Fact]
    public void TheHardOnesBeatWhomTheEasyOnesLoseTo()
    {
        int Wins(int difficulty)
        {
            string[] fighters = ["Shishima", "Pauline", "Gou", "Bild", "Clementine", "Zambar", "Flint", "Duberry"];
            int wins = 0;
            for (int seed = 0; seed < 40; seed++)
            {
                Begin(1, "Steve", fighters[seed % fighters.Length], 1, seed, difficulty);
                GameObj foe = fighterList[0], me = fighterList[1];
                foe.isAI = false;
                foe.defaultState = ST_STAND;
                (me.baseDamage, me.magicDamage, me.hp, foe.hp) = (10, 10, 100, 100);
                var hands = new RandomHands(foe, (ulong)seed);
                var tape = new InputTape();
                while (me.hp > 0 && foe.hp > 0)
                {
                    hands.Play(Global.gameFrame + 1, tape);
                    tape.Send(Global.gameFrame + 1);
                    World.Step();
                }
                if (foe.hp <= 0) wins++;
            }
            return wins;
        }
        int easy = Wins(0), hard = Wins(2);
        FightSetup.End();
        Assert.True(hard >= easy + 8, $"Of 40 fights the hard ones won {hard}, the easy ones {easy}.");
    }

    [Fact]
    public void NobodyWalksIntoAPit()
    {
        Begin(1, "Shishima", "Steve", PitArena);
        for (int i = 0; i < 3000; i++)
        {
            GameObj[] walking = [.. fighterList.Where(f => f.state == f.defaultState && f.groundPos.y > -1)];
            World.Step();
            foreach (GameObj f in fighterList) f.hp = f.maxHP;
            foreach (GameObj f in walking) Assert.False(f.state == f.defaultState && f.groundPos.y < -1, $"{f.node.Name} has walked off at {f.Place}.");
        }
        FightSetup.End();
    }

    [Fact]
    public void TheCalculatorIsPutTogetherWhenHisStrongPartsAreBeaten()
    {
        Begin(15, "Steve");
        GameObj boss = fighterList.First(f => f.charNo == CH_CALCULATOR);
        Until(() => boss.state == AI_CALCFLY);
        for (int i = 0; i < 100; i++) World.Step();
        Assert.True(boss.Place.y > 1 && boss.isInv());
        foreach (GameObj part in fighterList.Where(f => f.charNo is CH_COSMO or CH_ZIDIDEZODO)) (part.hp, part.state) = (0, part.dieState);
        Until(() => boss.state == AI_CALCCOMBINE);
        for (int i = 0; i < 105; i++) World.Step();
        Assert.All(fighterList.Where(f => f.teamID == 1), f => Assert.Equal(ST_LOOKATENEMY, f.state));
        Until(() => boss.state == AI_CALCULATOR);
        Assert.All(fighterList.Where(f => f.teamID == 2 && f != boss), f => Assert.Equal(AI_HIDE, f.state));
        Assert.NotEqual(ST_LOOKATENEMY, fighterList[0].state);
        Assert.Contains(Weapon.list, w => w.state == Weapon.calcTie);
        FightSetup.End();
    }

    [Fact]
    public void TheNamelessFloatsShootsAndCallsOneShadow()
    {
        Begin(50, "Steve");
        GameObj boss = fighterList.First(f => f.charNo == CH_NAMELESS);
        void Heal()
        {
            foreach (GameObj f in fighterList) f.hp = f.maxHP;
        }
        Until(() => boss.state == AI_NAMELESSFLOAT, Heal, 2400);
        Assert.InRange(Global.gameFrame, 1501, 2300);
        int balls = 0, frames = 0;
        for (; boss.state == AI_NAMELESSFLOAT; frames++)
        {
            int before = Weapon.list.Count(w => w.state == Weapon.namelessBall);
            World.Step();
            Heal();
            balls += Math.Max(0, Weapon.list.Count(w => w.state == Weapon.namelessBall) - before);
        }
        Assert.Equal((900, 6), (frames, balls));
        GameObj shadow = Assert.Single(fighterList, f => f.isSpawn() && f.teamID == boss.teamID);
        Assert.Equal(boss.maxHP * 0.2f, shadow.maxHP, 3);
        FightSetup.End();
    }

    private static void Until(Func<bool> isSo, Action? each = null, int limit = 1000)
    {
        for (int i = 0; !isSo(); i++)
        {
            Assert.True(i < limit, "It never came to that.");
            World.Step();
            each?.Invoke();
        }
    }
}
