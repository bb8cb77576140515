namespace Strovia.Game.frontend;

/// <summary>The ending of an arcade run, which each fighter has of their own. The prize follows.</summary>
public sealed class uiPVPEnding : GameScreen
{
    public static uiPVPEnding? instance => Open<uiPVPEnding>();
    /// <summary>Number of the panel that is shown.</summary>
    public static ref int sceneID => ref Global.My.menus.endingScene;

    public static void RegisterTemplates()
    {
        foreach (string show in ShowPanel.Shows.Where(name => name.StartsWith("uiPVPEnding", StringComparison.Ordinal)))
            Templates.Register(show, () => Build(show));
    }

    private static Node Build(string show)
    {
        Kit screen = ShowScreen.Build(show);
        ShowScreen.AddNext(screen, screen.Root.Add<uiPVPEnding>().btnNext);
        return screen.Root;
    }

    public override void OnCreate()
    {
        HolCtrlUI.AskFighter(node);
        Award.EarnArcade(Global.diffID);
        HLServer.SavePendingPrizeClaim();                   // the game may be closed during the cutscene
        Global.My.wonCoins = uiArcade.prizeCoinTotal;
        uiArcade.resetGame();
        Global.saveRecord(true);
        showScene(1);
        Common.StopMusic();
    }

    public static void showScene(int s)
    {
        sceneID = s;
        if (instance is not { } ending || ShowScreen.ShowOnly(ending.node, s)) return;
        Common.PlaySound("sfxClick1");
        uiFade.fadeAndLoad("uiPrize", ending.node);
    }

    public void btnNext()
    {
        Common.StopAllSounds();
        Common.PlaySound("sfxClick1");
        showScene(sceneID + 1);
    }
}
