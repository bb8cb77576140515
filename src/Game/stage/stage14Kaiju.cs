namespace Strovia.Game.stage;

/// <summary>A giant monster that looks over the edge of the roof and breathes fire on it. In versus it only watches.</summary>
public sealed class stage14Kaiju : Hazard
{
    private const int Idle = 0, Looking = 1, Attack = 10;
    private const int LookIntervalFrames = 50, AttackFrames = 90, FireFrame = 25, HitStartFrame = 33, HitDurationFrames = 30;
    /// <summary>Distance behind the monster up to which its fire still reaches.</summary>
    private const float BackReach = 1;
    private const float SightDistance = 3, MouthOffset = 0.84f, MouthHeight = 3.45f;

    private CameraTarget cameraTarget = null!;
    private Node head = null!, eyes = null!, mouth = null!, mouthGlow = null!, roofGlow = null!;
    private Vec3 headHomePos, eyesHomePos;

    public override void OnStart()
    {
        base.OnStart();
        SetUpAttack();
        ignoreSync = false;
        spawnPos = Position;
        unBlockable = true;
        cameraTarget = Get<CameraTarget>();
        cameraTarget.Enabled = false;
        head = node.Part("head");
        eyes = head.Part("eyes");
        mouth = head.Part("mouth");
        mouthGlow = mouth.Part("embers");
        roofGlow = node.Part("heat");
        (headHomePos, eyesHomePos) = (head.LocalPosition, eyes.LocalPosition);
        SetGlow(0);
        state = Global.isPVP ? Idle : Looking;
    }

    public override void doFrame()
    {
        shakeFrame = 0;
        clearHitboxes();
        if (state == Idle) return;
        stateFrame++;
        if (state == Looking) LookAround();
        else BreatheFire();
        AnimateHead();
    }

    private void LookAround()
    {
        if (stateFrame == 1) cameraTarget.Enabled = false;
        Position = spawnPos;
        FrameData.doAnimLoop(this, "stand", 100);
        if (Global.gameFrame % LookIntervalFrames != 1) return;
        targetObj = getClosestPlr();
        if (Global.currentStageInfo.kaijuOnlyWatches || !Exists(targetObj) || targetObj.invFrame >= Global.gameFrame
            || Math.Abs(targetObj.groundPos.x - Position.x) >= SightDistance) return;
        TurnFireTo(targetObj);
        EnterState(Attack);
        sendAction();
    }

    /// <summary>
    /// Turns the fire towards a fighter at either side, and for one in the middle in the direction that it faces: so the knockback never separates
    /// it from its opponents for long.
    /// </summary>
    private void TurnFireTo(GameObj fighter)
    {
        float offset = fighter.Position.x - Position.x;
        SetFacingRight(Math.Abs(offset) > BackReach ? offset > 0 : fighter.Facing > 0);
    }

    private void EnterState(int newState)
    {
        state = newState;
        stateFrame = 0;
    }

    private void BreatheFire()
    {
        if (stateFrame == 1)
        {
            CameraArea.panFrame = 30;
            cameraTarget.Enabled = true;
        }
        lockStateFrame = Global.gameFrame + 2;
        FrameData.doAnim(this, "attack", AttackFrames);
        if (stateFrame == FireFrame)
            FightServices.View.ShowEffect("fxKaijuFire", Common.getGroundPos(Position + MouthOffset * GetFwdDir(), -MouthHeight), 0, Facing);
        if (stateFrame == HitStartFrame)
        {
            damage = Global.isPVP ? baseDamage : 2 * baseDamage;
            fallDamage = 100;
            hurtImpact = new(0.2f, 0.1f);
            hurtList.Clear();
        }
        FrameData.setHitBoxNew(this, 1.2f, 1, 5, 2, HitStartFrame, HitDurationFrames);
        if (stateFrame >= AttackFrames) EnterState(Looking);
    }

    /// <summary>
    /// Moves the head: up and down while it breathes, back to take a breath, and down with the fire. Meanwhile the mouth and the roof glow as a
    /// warning.
    /// </summary>
    private void AnimateHead()
    {
        const float breath = 0.05f, inhale = 0.3f, exhale = -0.3f, maxEyeOffset = 0.14f, easing = 0.15f;
        float headY = state == Looking ? breath * DeterministicMath.Sin(0.0628f * stateFrame) : stateFrame < FireFrame ? inhale
            : stateFrame < HitStartFrame + HitDurationFrames
            ? exhale : 0;
        float eyesX = Exists(targetObj) ? Math.Clamp((targetObj.Position.x - Position.x) / 6, -1, 1) * maxEyeOffset : 0;
        head.LocalPosition += (headHomePos + new Vec3(0, headY) - head.LocalPosition) * easing;
        eyes.LocalPosition += (eyesHomePos + new Vec3(eyesX, 0) - eyes.LocalPosition) * easing;
        mouth.LocalScale = new(1, 1 + Math.Max(0, headHomePos.y - head.LocalPosition.y), 1);
        SetGlow(state == Looking ? 0 : Math.Min(1, Math.Min(stateFrame, AttackFrames - stateFrame) / (float)FireFrame));
    }

    private void SetGlow(float strength) => mouthGlow.LocalScale = roofGlow.LocalScale = Vec3.One * strength;
}
