namespace Strovia.Game.stage;

/// <summary>A cannon that swings up and down and shoots out every fighter who touches it.</summary>
public sealed class Stage17cannon : Hazard
{
    private const int Aiming = 0, Firing = 1;
    private const int ShotFrame = 20, FireFrames = 65, SwingFrames = 100;
    private const float MinAngle = 28, ShotSpeed = 0.4f, RecoilDistance = 0.2f, JumpMargin = 0.35f;

    public float rangeX = 0.5f, rangeY = 0.5f;

    private Node body = null!;
    private Vec3 bodyHomePos;

    public override void OnStart()
    {
        base.OnStart();
        body = node.Part("body");
        bodyHomePos = body.LocalPosition;
    }

    public override void doFrame()
    {
        stateFrame++;
        if (state == Aiming) Aim();
        else Fire();
    }

    /// <summary>For computer fighters: whether the cannon bars this way. A walking fighter is stopped early enough to jump over it.</summary>
    /// <param name="isJumping">The fighter jumps, so only the end of the way matters.</param>
    public bool IsBlockingWay(Vec3 startPos, Vec3 endPos, bool isJumping)
    {
        if (Math.Abs(endPos.y - Position.y) >= rangeY) return false;
        float startOffset = startPos.x - Position.x, endOffset = endPos.x - Position.x, reach = rangeX + JumpMargin;
        return isJumping ? Math.Abs(endOffset) < reach : endOffset * Math.Sign(startOffset) < Math.Min(reach, Math.Abs(startOffset));
    }

    private void Aim()
    {
        if (endFrame > Global.gameFrame + 1) endFrame = Global.gameFrame;       // a new round has begun
        if (Global.gameFrame < endFrame) return;
        int swingFrame = ++endFrame, phase = swingFrame % SwingFrames;
        body.Euler = new(0, 0, (MinAngle + 0.3f * (swingFrame % (2 * SwingFrames) < SwingFrames ? SwingFrames - phase : phase)) * Facing);
        for (int i = 0; i < fighterList.Count; i++)
        {
            GameObj fighter = fighterList[i];
            if (fighter.hp > 0 && fighter.state is not (ST_GRABBED or ST_CANNONBALLFLY)
                && Math.Abs(fighter.Position.x - Position.x) < rangeX && Math.Abs(fighter.Position.y - Position.y) < rangeY)
                LoadFighter(fighter);
        }
    }

    private void LoadFighter(GameObj fighter)
    {
        state = Firing;
        stateFrame = 0;
        vel = body.RightAxis * (ShotSpeed * Facing);
        fighter.setState(ST_CANNONBALLFLY);
        fighter.invFrame = Global.gameFrame + 10;
        fighter.SetFacingRight(Facing > 0);
        fighter.vel = vel;
        if (fighter.ownerIDSelf()) fighter.sendAction();
    }

    private void Fire()
    {
        if (stateFrame == ShotFrame) playSound("cannonFire");
        FrameData.doAnim(this, "fire", FireFrames, ShotFrame, false);
        body.LocalPosition = bodyHomePos;
        if (stateFrame >= ShotFrame) body.Position -= vel.Normalized() * (RecoilDistance * Math.Max(0, 1 - animProgress * 2));
        if (stateFrame <= FireFrames) return;
        state = Aiming;
        stateFrame = 0;
    }
}
