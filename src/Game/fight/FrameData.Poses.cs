namespace Strovia.Game.fight;

public partial class FrameData
{
    /// <summary>Shows a clip over a number of frames; then its last pose stays.</summary>
    public static void doAnim(GameObj p, string anim, int frames) => doAnim(p, anim, frames, 0, false);

    public static void doAnim(GameObj p, string anim, int frames, int offsetFrames, bool forced)
    {
        if (updateOnly && !forced) return;
        p.Pose(anim, Math.Clamp(Share(p.stateFrame - offsetFrames - 1, frames), 0, 1));
    }

    public static void doAnimReverse(GameObj p, string anim, int frames, float offset)
    {
        if (!updateOnly) p.Pose(anim, 1 - Math.Clamp(Share(p.stateFrame - 1, frames) + offset, 0, 1));
    }

    public static void doAnimLoop(GameObj p, string anim, int frames)
    {
        if (!updateOnly) p.Pose(anim, Share((p.stateFrame - 1) % Steps(frames), frames));
    }

    private static int Steps(int frames) => frames > 1 ? frames - 1 : frames;
    private static float Share(int frame, int frames) => 1f / Steps(frames) * frame;
}
