namespace Strovia.Game.tools;

/// <summary>Opponents, for the <see cref="FightBook"/>: what the computer does with each fighter, and who waits for the player on each stage.</summary>
internal static class OpponentLines
{
    private const int Begin = 210, TieredArena = 2, Watched = 1500, Climbs = 1000, JumpEvery = 70, StrikesAfter = 15;
    private const int LastStage = 65, Longest = 2000, FallsEvery = 60;
    private static readonly Vec3 aboveDeck = new(4, 3);

    public static IEnumerable<string> Stages() => Enumerable.Range(1, LastStage).Select(static stage => $"stage {stage}: {Stage(stage)}");

    /// <summary>Somebody jumps up and down and strikes in the air, first on the ground and then on a deck. Nobody loses health.</summary>
    public static Facts Computer(string id)
    {
        new FightSetup(FightForm.Story, 1, "Steve") { Opponents = [id], Arena = TieredArena, Seed = 7 }.Start();
        while (Global.gameFrame < Begin) World.Step();
        (Player foe, Player computer) = ((Player)GameObj.fighterList[0], (Player)GameObj.fighterList[1]);
        foe.HandTo(0);
        foe.Place = default;
        computer.HandToComputer();
        SortedDictionary<string, int> moves = new(StringComparer.Ordinal);
        float taken = 0;
        for (int frame = 1; frame <= Watched; frame++)
        {
            if (frame == Climbs) foe.Place = aboveDeck;
            if (frame % JumpEvery == 0) FighterLines.Press(foe, "B", 3);
            if (frame % JumpEvery == StrikesAfter) FighterLines.Press(foe, "A", 3);
            World.Step();
            taken += foe.maxHP - foe.hp;
            (foe.hp, computer.hp) = (foe.maxHP, computer.maxHP);
            if (computer.stateFrame != 1 || computer.isNeutral() || computer.isStand()) continue;
            moves[computer.animName] = moves.GetValueOrDefault(computer.animName) + 1;
        }
        Facts facts = new Facts().Add("health", computer.maxHP).Add("takes", taken);
        foreach (var (move, times) in moves) facts.Add(move, times);
        return facts;
    }

    private static Facts Stage(int stage)
    {
        new FightSetup(FightForm.Story, stage, "Steve").Start();
        Facts facts = new Facts().Add("arena", Global.currentStageInfo.mapID);
        HashSet<GameObj> seen = [];
        for (int frame = 1; frame < Longest && !uiFrameManager.isGameOver(); frame++)
        {
            World.Step();
            GameObj[] standing = [.. GameObj.fighterList.Where(static f => f.teamID > 1 && !f.isSpawn() && f.hp > 0)];
            foreach (GameObj f in standing)
                if (seen.Add(f)) facts.Add($"{(frame > Begin ? "in reserve " : "")}{f.node.Name["char".Length..]}", f.maxHP, f.baseDamage);
            if (frame < Begin || frame % FallsEvery != 0) continue;
            foreach (GameObj f in standing)
            {
                f.hp = 0;
                f.setState(f.dieState);
            }
        }
        return facts.Add("wins team", uiFrameManager.getWinTeamID());
    }
}
