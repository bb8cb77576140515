namespace Strovia.Game.tools;

/// <summary>For the <see cref="FightBook"/>: who waits for the player on each stage, and who comes after him.</summary>
internal static class OpponentLines
{
    private const int Begin = 210, LastStage = 65, Longest = 2000, FallsEvery = 60;

    public static IEnumerable<string> Stages() => Enumerable.Range(1, LastStage).Select(static stage => $"stage {stage}: {Stage(stage)}");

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
