namespace Strovia.Game.ai;

/// <summary>Jumps that turn into a special move or a super at a frame chosen at take-off.</summary>
internal static class SkillJumps
{
    private const int SecondJumpFrame = 13, SingleJumpFrames = 9, DoubleJumpFrames = 24;

    public static void Step(Player p)
    {
        bool isDoubleJump = p.state is AI_DOUBLEJUMPX or AI_DOUBLEJUMPY;
        p.endFrame = (int)p.tempVec.x;                      // a checkpoint keeps tempVec, but not endFrame
        p.gravY = p.info.jumpGravY;
        if (p.stateFrame == 1) TakeOff(p, isDoubleJump);
        if (isDoubleJump && p.stateFrame == SecondJumpFrame) p.vel.y = 0.15f;
        FrameData.doAnim(p, isDoubleJump && p.stateFrame >= SecondJumpFrame ? "doubleJump" : "jump", 50);
        Pits.StopAtEdge(p);
        p.doMove();
        p.tempVec.x = p.endFrame;
        if (p.stateFrame >= p.endFrame) p.setState(GetSkill(p.state));
    }

    private static int GetSkill(int jumpState) => jumpState switch
    {
        AI_JUMPX or AI_DOUBLEJUMPX => ST_JUMPX,
        AI_JUMPSUPER => ST_JUMPSUPER,
        _ => ST_JUMPY,
    };

    private static void TakeOff(Player p, bool isDoubleJump)
    {
        FightServices.View.ShowEffect("fxJump0", p.Position, 0, 1);
        if (Common.Rnd(100, p) <= 69) p.setVelX(p.info.jumpVel.x);
        p.vel.y = p.info.jumpVel.y;
        int roll = Common.Rnd(100, p);
        p.endFrame = isDoubleJump ? DoubleJumpFrames
            : p.state == p.info.aiProjectileHigh ? 5
            : roll < 10 ? 19
            : roll <= 29 ? 14
            : SingleJumpFrames;
    }
}
