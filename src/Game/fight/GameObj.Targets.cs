namespace Strovia.Game.fight;

// Whom a fighter goes for.
public partial class GameObj
{
    private const float OtherwiseEngaged = 15;

    /// <summary>The nearest opponent who may be attacked; none once the match is decided.</summary>
    public GameObj getClosestPlr() => getClosestPlr(false, false);

    /// <summary>The same for a computer fighter, who prefers whoever goes for him.</summary>
    public GameObj getClosestPlrForAI() => getClosestPlr(false, true);

    /// <summary>Height counts double; of two at the same distance the first in the list is taken.</summary>
    public GameObj getClosestPlr(bool includeDead, bool forAI)
    {
        if (uiFrameManager.isGameOver()) return null;
        GameObj best = null;
        float least = 99999;
        for (int i = 0; i < fighterList.Count; i++)
        {
            GameObj foe = fighterList[i];
            if (!Exists(foe) || (foe.hp <= 0 && !includeDead) || foe.teamID <= 0 || foe.teamID == teamID) continue;
            if (!foe.Enabled || foe.state == foe.introState) continue;
            Vec3 gap = foe.getSyncPos() - node.Position;
            float distance = new Vec3(gap.x, 1.5f * gap.y, gap.z).Length() + 0.5f * Math.Abs(gap.y);
            if (distance >= least || ignoreTarget(foe)) continue;
            if (forAI && foe.getClosestPlr() != this) distance += OtherwiseEngaged;
            if (distance < least) (best, least) = (foe, distance);
        }
        return best;
    }

    /// <summary>Nobody attacks those who are entering, hiding, flying off or gone.</summary>
    public static bool ignoreTarget(GameObj obj) =>
        obj.state == obj.introState
        || obj.state is ST_WIN or ST_BOSSINTRO or ST_SIDEKICKINTRO or ST_CANNONBALLFLY or ST_DIEINVIS
            or AI_BEADLE or AI_DELIVER or AI_CALCFLY or AI_HIDE or AI_NAMELESSFLOAT
        || (obj.charNo == CH_CALCULATOR && obj.state == ST_SPECIAL0)
        || (obj.charNo == CH_BALORSPAWN && obj.state == ST_SKILLY)
        || !obj.visualActive;
}
