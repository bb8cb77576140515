namespace Strovia.Game.fight;

public partial class FrameData
{
    /// <summary>Shows a clip over a number of frames; then its last pose stays.</summary>
    public static void doAnim(GameObj p, string anim, int frames) => doAnim(p, anim, frames, 0, false);

    /// <param name="forced">No pose is ever left out, so this changes nothing.</param>
    public static void doAnim(GameObj p, string anim, int frames, int offsetFrames, bool forced) =>
        p.Pose(anim, Share(p.stateFrame - offsetFrames - 1, frames));

    public static void doAnimReverse(GameObj p, string anim, int frames, float offset) =>
        p.Pose(anim, 1 - offset - Share(p.stateFrame - 1, frames));

    /// <summary>Shows a clip again and again, every round one frame shorter than its number.</summary>
    public static void doAnimLoop(GameObj p, string anim, int frames) => p.Pose(anim, Share((p.stateFrame - 1) % Steps(frames), frames));

    private static int Steps(int frames) => Math.Max(frames - 1, 1);
    private static float Share(int frame, int frames) => 1f / Steps(frames) * frame;
}
