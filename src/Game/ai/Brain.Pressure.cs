using static Strovia.Game.fight.GameObj;

namespace Strovia.Game.ai;

/// <summary>
/// Rungs that the basic brain doesn't have: those of fighters who press their opponent, and those who see where a projectile will be
/// instead of where it is.
/// </summary>
public partial class Brain
{
    // ---- Close to the opponent ----

    protected bool HurtFollowUp() => foe.state == ST_HURT && IsClose(2) && Start(ST_ATTACK);
    protected bool CloseWhiffGrab(float bold, float far = 2.2f) => Bold(bold) && Math.Abs(dy) < 1 && dx < far && Start(AI_WHIFFGRAB);

    /// <param name="phase">AI_WHIFFGRAB or AI_WHIFFPUNISH.</param>
    protected bool GuardPunish(float bold, int phase, float far = 3.5f) => Bold(bold) && foe.state == ST_BLOCK && IsClose(far) && Start(phase);

    /// <summary>Strikes at an opponent who has done nothing, when he has waited long enough himself.</summary>
    protected bool WaitPunish(float bold, int frames, int phase) => Bold(bold) && me.stateFrame > frames && IsClose(4.5f) && Start(phase);

    protected bool RisingJumpPunish(float bold, int phase) => Bold(bold) && IsClose(2) && py > 1.5f && foe.isJumpAll() && Start(phase);

    /// <summary>Answers a plain swing.</summary>
    protected bool WhiffReaction(float bold, float far = 4.5f) => Bold(bold) && foe.isWhiff() && IsClose(far) && Start(AI_WHIFFPUNISH);

    protected bool HighApproachJump(float near = 1.6f, float far = 4) => !threat && Roll(61, 79) && In(py, 1, 3.5f) && In(px, near, far) && Start(AI_JUMPFWD);

    // ---- Where a projectile will be ----

    protected bool WillHit(float near, float far, float height) => ball != null && In(bpx, near, far) && Math.Abs(bpy - 0.7f) < height;

    protected bool ForeseenHopLowTarget(float far = 3) =>
        foe.groundPos.y < me.groundPos.y && Roll(0, 69) && WillHit(-1, far, 0.5f) && Start(AI_JUMPNEUTRAL);

    protected bool ForeseenHopClose(int to = 19, float far = 2.5f) => Roll(0, to) && WillHit(-1, far, 1) && Start(AI_JUMPNEUTRAL);
    protected bool ForeseenHop(int to = 34, float near = -1) => Roll(20, to) && WillHit(near, 3, 1) && Start(AI_JUMPFWD);

    protected bool ForeseenPasserClose(float far = 2.5f) =>
        ball != null && Roll(61, HighestRoll) && Math.Abs(bpy) < 2 && bpx < far && Use(info.aiBallPasserClose);

    /// <summary>The same for a projectile that is at his height already.</summary>
    protected bool PasserFarInTime() => ball != null && Roll(41, 60) && by < 2 && In(bpx, 1.5f, 3.5f) && Use(info.aiBallPasserFar);

    protected bool ForeseenPasserFar() => ball != null && Roll(41, 70) && Math.Abs(bpy) < 2 && bpx < 3.5f && Use(info.aiBallPasserFar);
}
