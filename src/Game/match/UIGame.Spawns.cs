namespace Strovia.Game.match;

// The fighters of story, practice and coop enter with the fight screen; the match driver brings in all others.
public partial class UIGame
{
    public static UIGame instance;
    /// <summary>Name of the running match between two people.</summary>
    public static string matchID = "";
    /// <summary>Account of the other one.</summary>
    public static int opponentUID;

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
        int limit = Math.Min(team.Count, stage.allyCount >= 1 ? stage.allyCount : stage.fighterCount);
        if (Global.GetMapID() < 1 || stage.isFFA || stage.justCaptain) limit = Math.Min(limit, 1);
        for (int i = 0; i < limit; i++)
        {
            Player p = uiFrameManager.NewFighter(team[i], 1, "p" + i, 2 * i);
            if (i > 0) p.isAI = true;
            else
            {
                Player.SetPlrList(0, p);
                uiFrameManager.GiveControl(p, HolCtrl.CTRL_CKEYS1);
            }
            p.init();
        }
    }

    private static void SpawnOpponents()
    {
        StageInfo stage = Global.currentStageInfo;
        List<string> team = Global.teamListGame[2];
        for (int i = 0; i < stage.fighterCount && i < team.Count; i++)
        {
            Player p = stage.isFFA
                ? uiFrameManager.NewFighter(team[i], i + 2, "e" + i, i + 1)
                : uiFrameManager.NewFighter(team[i], 2, "e" + i, 2 * i + 1);
            p.isAI = stage.isFFA || stage.mapID > 0;
            p.init();
            if (Global.isTraining) uiFrameManager.GiveControl(p, HolCtrl.CTRL_CKEYS2);
        }
    }
}
