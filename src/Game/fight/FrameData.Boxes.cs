namespace Strovia.Game.fight;

public partial class FrameData
{
    private const int UnlimitedFrames = 9999;

    public const float grabHeight = 1;

    public static void setHurtBox(GameObj p, float x, float y, float w, float h) => PlaceHurtBox(p.hurtBox[0], x, y, w, h, UnlimitedFrames);
    public static void setHurtBox(GameObj p, string name, float x, float y, float w, float h, int duration) =>
        PlaceHurtBox(GetHurtBox(p, name), x, y, w, h, duration);

    /// <summary>Takes place and size from a node named like the box.</summary>
    public static void setHurtBox(GameObj p, Node boxNode, int duration) =>
        setHurtBox(p, boxNode.Name, boxNode.LocalPosition.x, boxNode.LocalPosition.y, boxNode.LocalScale.x, boxNode.LocalScale.y, duration);

    /// <summary>Vulnerable from frame <paramref name="firstFrame"/> on, for <paramref name="duration"/> - 1 frames.</summary>
    public static void setHurtBoxNew(GameObj p, string name, float x, float y, float w, float h, int firstFrame, int duration)
    {
        int lastFrame = firstFrame + duration - 1;
        if (p.stateFrame >= firstFrame && p.stateFrame <= lastFrame) OpenBox(GetHurtBox(p, name), p, x, y, w, h, firstFrame, lastFrame);
    }

    public static void setHurtBoxLoop(GameObj p, string name, float x, float y, float w, float h, int loopFrames, int firstFrame, int duration) =>
        setHurtBoxNew(p, name, x, y, w, h, firstFrame + GetLoopOffset(p, loopFrames), duration);

    public static void setHitBox(GameObj p, float x, float y, float w, float h, int duration) => PlaceHitBox(p.hitBox[0], x, y, w, h, duration);
    public static void setHitBox(GameObj p, string name, float x, float y, float w, float h, int duration) =>
        PlaceHitBox(GetHitBox(p, name), x, y, w, h, duration);
    public static void setHitBox(GameObj p, Node boxNode, int duration) =>
        setHitBox(p, boxNode.LocalPosition.x, boxNode.LocalPosition.y, boxNode.LocalScale.x, boxNode.LocalScale.y, duration);

    public static void setHitBoxNew(GameObj p, float x, float y, float w, float h, int firstFrame, int duration) =>
        OpenHitBox(p.hitBox[0], p, x, y, w, h, firstFrame, duration);
    public static void setHitBoxNew(GameObj p, string name, float x, float y, float w, float h, int firstFrame, int duration) =>
        OpenHitBox(GetHitBox(p, name), p, x, y, w, h, firstFrame, duration);

    public static void setHitBoxLoop(GameObj p, float x, float y, float w, float h, int loopFrames, int firstFrame, int duration) =>
        setHitBoxNew(p, x, y, w, h, firstFrame + GetLoopOffset(p, loopFrames), duration);

    private static HurtBox? GetHurtBox(GameObj p, string name) => p.hurtBox[name == "hurtBox2" ? 1 : 0];
    private static HitBox? GetHitBox(GameObj p, string name) => p.hitBox[name == "hitBox2" ? 1 : 0];

    private static void PlaceHurtBox(HurtBox? box, float x, float y, float w, float h, int duration)
    {
        if (box == null) return;
        box.SetBounds(x, y, w, h);
        if (duration > 0) box.endFrame = Global.gameFrame + duration;
    }

    private static void PlaceHitBox(HitBox? box, float x, float y, float w, float h, int duration)
    {
        if (box == null) return;
        box.SetBounds(x, y, w, h);
        box.endFrame = duration < 0 ? 0 : Global.gameFrame + duration;
    }

    private static void OpenHitBox(HitBox? box, GameObj p, float x, float y, float w, float h, int firstFrame, int duration)
    {
        if (box == null) return;
        box.init();
        int lastFrame = firstFrame + duration - 1;
        if (p.stateFrame >= firstFrame && p.stateFrame < lastFrame) OpenBox(box, p, x, y, w, h, firstFrame, lastFrame);
    }

    private static void OpenBox(Box? box, GameObj p, float x, float y, float w, float h, int firstFrame, int lastFrame)
    {
        if (box == null) return;
        box.SetBounds(x, y, w, h);
        box.startFrame = firstFrame < 0 ? 0 : Global.gameFrame + firstFrame - p.stateFrame;
        box.endFrame = lastFrame < 0 ? 0 : Global.gameFrame + lastFrame - p.stateFrame;
    }

    /// <summary>Offset of a repeating window: whole rounds of <paramref name="loopFrames"/> frames, or the fighter's state frame for -1.</summary>
    private static int GetLoopOffset(GameObj p, int loopFrames) => loopFrames switch
    {
        0 => 0,
        -1 => p.stateFrame,
        _ => loopFrames * (p.stateFrame / loopFrames),
    };
}
