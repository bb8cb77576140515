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
    private static bool IsLive(HitBox box) => box is { endFrame: >= 1 } && Global.gameFrame < box.endFrame;

    /// <summary>Fights best from a distance.</summary>
    public bool isRanged() => charNo is CH_SLITHER or CH_SCARLETT or CH_CLEMENTINE or CH_SHADOW or CH_EMPEROR or CH_HANGER or CH_DAMIEN or CH_BUFFY
        or CH_ROYAL or CH_AUTUMN or CH_VIZARIZO or CH_DUDUZO;

    /// <summary>Strikes from a distance, without his projectile.</summary>
    public bool isRangedAtk() => charNo switch
    {
        CH_SHISHIMA or CH_SLITHER or CH_CLEMENTINE or CH_HANGER or CH_DAMIEN or CH_BUFFY or CH_CALCULATOR or CH_ROYAL or CH_AUTUMN => state == ST_ATTACK,
        CH_SCARLETT or CH_EMPEROR => state == ST_LOWATTACK,
        CH_WILLOW => state == ST_SKILLX,
        CH_DUDUZO => state is ST_ATTACK or ST_LOWATTACK,
        _ => false,
    };

    /// <summary>Strikes again and again for as long as he likes.</summary>
    public bool isRapids() => charNo switch
    {
        CH_SHISHIMA or CH_GLADIUS or CH_DUBERRY or CH_GOU or CH_NAMELESS or CH_FLINT or CH_POLAR or CH_SHADOW or CH_ALPHA or CH_ZAMBAR
            or CH_MESSENGER => state == ST_LOWATTACK,
        CH_BILD or CH_RIZADIZUZ => state == ST_ATTACK,
        _ => false,
    };

    /// <summary>A plain swing: it can be punished when it misses.</summary>
    public bool isWhiff() => isNormalAtk() && !isRapids() && !(charNo == CH_DUDUZO && state != ST_JUMPATK);

    public bool isShootBall() => charNo switch
    {
        CH_PAULINE or CH_DUBERRY or CH_GOU or CH_SLITHER or CH_VUDAD or CH_FLINT or CH_SCARLETT or CH_CLEMENTINE or CH_REVODUVA or CH_POLAR or CH_SHADOW
            or CH_EMPEROR or CH_CONTESTANT or CH_WILLOW or CH_APRIL or CH_HANGER or CH_DAVOZ or CH_DAMIEN or CH_MESSENGER or CH_BUFFY or CH_BALOR
            or CH_OBSIDION or CH_RAVEN or CH_CALCULATOR or CH_ROYAL or CH_VIZARIZO or CH_DUDUZO or CH_VOVAD or CH_ZIVID => state == ST_SKILLX,
        CH_CHARLOTTE or CH_EXECUTOR or CH_QUEEN or CH_ZARURAR => state == ST_SKILLY,
        _ => false,
    };

    /// <summary>Does his move pass over somebody who crouches?</summary>
    public bool isDuckable() => charNo switch
    {
        CH_PAULINE or CH_DUBERRY or CH_FLINT or CH_POLAR or CH_CONTESTANT or CH_PAUL => state == ST_SKILLY,
        CH_HAMLET or CH_WILLOW or CH_BISON => state == ST_ATTACK,
        CH_SLITHER or CH_SCARLETT or CH_EMPEROR or CH_VIZARIZO => isJump(),
        CH_QUEEN => state == ST_JUMPY,
        CH_CLEMENTINE or CH_HANGER => state is ST_ATTACK or ST_UPPER || isJump(),
        CH_REVODUVA or CH_DAVOZ => state is ST_UPPER or ST_SKILLY or ST_JUMPY,
        CH_SHADOW => state is ST_ATTACK or ST_SKILLY or ST_JUMPY || isJump(),
        CH_MCDOOGLE => state is ST_SKILLY or ST_JUMPY,
        CH_DAMIEN or CH_AUTUMN or CH_DUDUZO => state == ST_ATTACK || isJump(),
        CH_BUFFY => state == ST_SKILLY || isJump(),
        CH_RAVEN => state is ST_SKILLY or ST_JUMPX,
        CH_CALCULATOR or CH_ZIVID => state is ST_ATTACK or ST_SKILLY,
        CH_ROYAL => state is ST_ATTACK or ST_SKILLX || isJump(),
        CH_PRAWN => state is ST_SKILLX or ST_SKILLY or ST_JUMPY,
        CH_HAMMER => state is ST_ATTACK or ST_SKILLY or ST_JUMPY,
        _ => false,
    };

    /// <summary>He guards, is hurt, or can't take back his move any more: a grab or a blow lands now.</summary>
    public bool isVulnerable() => isBlockState(state) || isHurtStateGround(state) || IsOpen();

    private bool IsOpen() => charNo switch
    {
        CH_GLADIUS => Since(ST_UPPER, 5) || Since(ST_SKILLY, 10),
        CH_DUBERRY or CH_PRAWN or CH_HAMMER or CH_ZIVID => Since(ST_UPPER, 4),
        CH_HAMLET or CH_REVODUVA => Since(ST_UPPER, 5),
        CH_SLITHER or CH_BUFFY or CH_AUTUMN or CH_VIZARIZO or CH_DUDUZO => IsRising,
        CH_EMPEROR => IsRising || Since(ST_SKILLY, 15),
        CH_RIZADIZUZ => Since(ST_SKILLY, 20),
        CH_QUEEN or CH_POLAR or CH_SUPERVISOR or CH_ALPHA or CH_OBOY or CH_OBSIDION or CH_RAVEN or CH_CALCULATOR => Since(ST_UPPER, 15),
        CH_SCARLETT => Since(ST_UPPER, 4) || IsRising,
        CH_CLEMENTINE or CH_HANGER => Since(ST_UPPER, 4) || Since(ST_LOWATTACK, 4) || IsRising,
        CH_SHADOW or CH_DAMIEN or CH_ROYAL => Since(ST_UPPER, 15) || IsRising,
        CH_JENNIFER or CH_MESSENGER or CH_VOVAD => Since(ST_SKILLY, 4),
        CH_WILLOW => Since(ST_ATTACK, 15),
        CH_BETTY => Since(ST_SKILLY, 26),
        _ => false,
    };

    private bool Since(int move, int frame) => state == move && stateFrame > frame;
    private bool IsRising => isJump() && vel.y > 0.01f;
}
