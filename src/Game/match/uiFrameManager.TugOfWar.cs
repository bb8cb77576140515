namespace Strovia.Game.match;

public partial class uiFrameManager
{
    private const float PoolLossPerSecond = 1.5f;
    private const string TugOfWarBarPath = HudPath + "/seesawBar";

    /// <summary>Both sides share one pool of health, which shrinks to half during the fight.</summary>
    public static void updateSeesawBar()
    {
        GameObj? ownFighter = null;
        foreach (GameObj fighter in GameObj.fighterList)
            if (Exists(fighter) && fighter.teamID == 1 && !fighter.isSpawn()) { ownFighter = fighter; break; }
        float ownShare = ownFighter == null ? 0.5f : ownFighter.hp / ownFighter.maxHP;
        FightServices.Hud.SetVisible(TugOfWarBarPath, true);
        if (ownFighter != null && Global.gameFrame % FramesPerSecond == 0) ShrinkPool(ownShare);
        FightServices.Hud.SetFill(TugOfWarBarPath + "/fill1", ownShare);
    }

    private static void ShrinkPool(float ownShare)
    {
        float startPool = Global.currentStageInfo.maxHPSeesaw;
        float pool = Math.Max(startPool - Global.gameFrame / (float)FramesPerSecond * PoolLossPerSecond, startPool * 0.5f);
        foreach (GameObj fighter in GameObj.fighterList)
        {
            if (!Exists(fighter) || fighter.isSpawn()) continue;
            fighter.hp = pool * (fighter.teamID == 1 ? ownShare : 1 - ownShare);
            fighter.maxHP = pool;
            break;                                          // damage and healing carry it over to the others
        }
        FightServices.Hud.Stretch(TugOfWarBarPath + "/fill1", pool / startPool);
        FightServices.Hud.Stretch(TugOfWarBarPath + "/fill2", pool / startPool);
        FightServices.Hud.Stretch(TugOfWarBarPath + "/fillBG", pool / startPool);
    }
}
