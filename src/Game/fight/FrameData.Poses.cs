namespace Strovia.Game.fight;

public partial class FrameData
{
    /// <summary>Plays a clip over a number of frames, then holds its last pose.</summary>
    public static void doAnim(GameObj p, string anim, int frames) => doAnim(p, anim, frames, 0, false);

    /// <param name="forced">Without effect: poses are never skipped.</param>
    public static void doAnim(GameObj p, string anim, int frames, int offsetFrames, bool forced) =>
        p.Pose(anim, Progress(p.stateFrame - offsetFrames - 1, frames));

    public static void doAnimReverse(GameObj p, string anim, int frames, float offset) =>
        p.Pose(anim, 1 - offset - Progress(p.stateFrame - 1, frames));

    /// <summary>Loops a clip. A round is one frame shorter than <paramref name="frames"/>.</summary>
    public static void doAnimLoop(GameObj p, string anim, int frames) => p.Pose(anim, Progress((p.stateFrame - 1) % Steps(frames), frames));

    private static int Steps(int frames) => Math.Max(frames - 1, 1);
    private static float Progress(int frame, int frames) => 1f / Steps(frames) * frame;
}
