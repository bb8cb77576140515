namespace Strovia.Game.fight;

public partial class FrameData
{
    /// <summary>Plays a clip over a number of frames, then holds its last pose.</summary>
    public static void doAnim(GameObj p, string anim, int frames) => doAnim(p, anim, frames, 0, false);

    /// <param name="forced">Without effect: poses are never skipped.</param>
    public static void doAnim(GameObj p, string anim, int frames, int offsetFrames, bool forced) =>
        p.SetPose(anim, GetProgress(p.stateFrame - offsetFrames - 1, frames));

    public static void doAnimReverse(GameObj p, string anim, int frames, float offset) =>
        p.SetPose(anim, 1 - offset - GetProgress(p.stateFrame - 1, frames));

    /// <summary>Loops a clip. A round is one frame shorter than <paramref name="frames"/>.</summary>
    public static void doAnimLoop(GameObj p, string anim, int frames) => p.SetPose(anim, GetProgress((p.stateFrame - 1) % CountSteps(frames), frames));

    private static int CountSteps(int frames) => Math.Max(frames - 1, 1);
    private static float GetProgress(int frame, int frames) => 1f / CountSteps(frames) * frame;
}
