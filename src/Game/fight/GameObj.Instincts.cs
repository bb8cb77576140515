namespace Strovia.Game.fight;

/// <summary>What a fighter's present move means to a computer fighter: keep away, duck, or strike now.</summary>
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

    public bool hitBoxActive() => IsLive(hitBox[0]) || IsLive(hitBox[1]);
    private static bool IsLive(HitBox? box) => box is { endFrame: >= 1 } && Global.gameFrame < box.endFrame;

    // ---- What his move script says of his moves, in the calls of Seen ----

    private MoveReading? Moves => MoveScripts.Of(charNo)?.Reading;
    private bool Shows(Trait traits) => Moves is { } moves && moves.Shows(state, traits);

    /// <summary>Fights best from a distance.</summary>
    public bool isRanged() => MoveScripts.Of(charNo) is { IsRanged: true };

    /// <summary>Strikes from a distance, without his projectile.</summary>
    public bool isRangedAtk() => Shows(Trait.Far);

    /// <summary>Strikes again and again for as long as he likes.</summary>
    public bool isRapids() => Shows(Trait.Rapid);

    /// <summary>A plain swing: it can be punished when it misses.</summary>
    public bool isWhiff() => isNormalAtk() && !Shows(Trait.Rapid | Trait.Safe);

    public bool isShootBall() => Shows(Trait.Shot);

    /// <summary>Does his move pass over somebody who crouches?</summary>
    public bool isDuckable() => Shows(Trait.High) || (isRanged() && isJump());

    /// <summary>He guards, is hurt, or can't take back his move any more: a grab or a blow lands now.</summary>
    public bool isVulnerable() => isBlockState(state) || isHurtStateGround(state) || (isRanged() && isJump() && vel.y > 0.01f)
        || (Moves is { } moves && moves.IsOpen(state, stateFrame));
}
