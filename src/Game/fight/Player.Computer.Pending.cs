namespace Strovia.Game.fight;

// Computer fighters have no brain yet: they stand, turn to their opponent and can be hit.
public partial class Player
{
    public void doState1000()
    {
        objClosest = getClosestPlr();
        doAutoFace();
        gravY = -0.01f;
        FrameData.doAnimLoop(this, "stand", 60);
        doMove();
    }

    public static bool isCoopWaitAll() => false;
    public float aiStrongRatio() => 0.5f;

    /// <summary>Has this fighter the move, and is its meter full?</summary>
    public bool hasMove(int s) => s switch
    {
        <= 0 => false,
        ST_JUMPX => info.hasJumpX && chargeX >= 1,
        ST_JUMPY => info.hasJumpY && chargeY >= 1,
        ST_SUPER or ST_JUMPSUPER or AI_JUMPSUPER => chargeS >= 1,
        ST_SKILLX or AI_JUMPX => chargeX >= 1,
        ST_SKILLY or AI_JUMPY => chargeY >= 1,
        _ => true,
    };
}
