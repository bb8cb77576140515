namespace Strovia.Game.match;

// The fighters of story, practice and coop enter with the fight screen; the match driver brings in all others.
public partial class UIGame
{
    public static UIGame? instance;
    public static ref string matchID => ref Global.Room.matchID;
    public static ref int opponentUID => ref Global.Room.opponentUID;

    public void init()
    {
        HolCtrl.inputsAll.Clear();
        instance = this;
        initSpawns();
    }

    public static void initSpawns()
    {
        if (Global.isStory)
        {
            SpawnOwnTeam();
            SpawnOpponents();
        }
        if (Global.isCoop && !Exists(uiEndCoop.instance)) uiFrameManager.SpawnCoopFighters();
    }

    private static void SpawnOwnTeam()
    {
        StageInfo stage = Global.currentStageInfo;
        List<string> team = Global.teamListGame[1];
        int spawnCount = Math.Min(team.Count, Global.GetMapID() < 1 ? 1 : stage.ActiveAllyCount);
        for (int i = 0; i < spawnCount; i++)
        {
            Player fighter = uiFrameManager.NewFighter(team[i], 1, "p" + i, 2 * i);
            if (i > 0) fighter.SetAIController();
            else
            {
                Player.SetPlrList(0, fighter);
                fighter.SetController(HolCtrl.CTRL_CKEYS1);
            }
            fighter.init();
        }
    }

    private static void SpawnOpponents()
    {
        StageInfo stage = Global.currentStageInfo;
        List<string> team = Global.teamListGame[2];
        for (int i = 0; i < stage.fighterCount && i < team.Count; i++)
        {
            Player opponent = stage.isFFA
                ? uiFrameManager.NewFighter(team[i], i + 2, "e" + i, i + 1)
                : uiFrameManager.NewFighter(team[i], 2, "e" + i, 2 * i + 1);
            if (stage.isFFA || stage.mapID > 0) opponent.SetAIController();
            else if (Global.isTraining) opponent.SetController(HolCtrl.CTRL_CKEYS2);
            opponent.init();
        }
    }
}
