namespace Strovia.Game.fight;

/// <summary>What a computer fighter guards against.</summary>
public partial class GameObj
{
    /// <summary>Share of his record's guard chance that he makes use of.</summary>
    public float aiBlockRatio()
    {
        if (Global.isStoryOrCoop() && teamID >= 1) return teamID == 1 ? 0.7f : 0.4f;
        float ratio = Global.diffID switch { 0 => 0.3f, 1 => 0.4f, _ => 0.5f };
        if (Global.isArcade && Global.arcadeStageID >= 6) ratio += 0.1f;
        if (Global.isArcade && Global.arcadeStageID >= 8) ratio += 0.1f;
        return ratio;
    }

    /// <summary>Is he about to be run over?</summary>
    public bool isDashAtk(GameObj objAttack)
    {
        if (Math.Abs(objAttack.vel.x) <= 0.13f) return false;
        Vec3 gap = objAttack.Place + 7 * objAttack.vel - Place;
        return Math.Abs(gap.x) < 3 && Math.Abs(gap.y) < 2;
    }
}
