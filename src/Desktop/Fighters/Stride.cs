using System.Numerics;
using Strovia.Desktop.Drawing;

namespace Strovia.Desktop.Fighters;

/// <summary>
/// The steps of a walking figure. They follow the distance covered and not the time, so that a standing foot doesn't slide. A fighter who is too fast
/// for the legs leaps. Rig units.
/// </summary>
internal sealed class Stride
{
    /// <summary>Game frames that a step takes at least: a faster fighter leaps. A leap has at most this share of the step's length.</summary>
    private const float Quickest = 10, LongestLeap = .9f;
    /// <summary>The height of a long leap, and of a foot that is carried ahead.</summary>
    private const float Bounce = .17f, Clear = .16f;
    /// <summary>The distance covered in a whole clip by fighters without legs.</summary>
    private const float GlideLength = 3;

    /// <summary>The first step of a walk: where it starts and ends, and where the other foot was.</summary>
    private sealed record Beginning(float Start, float End, Vector2 Other)
    {
        public bool IsBackward => End < Start;
        public float Share(float gone) => (gone - Start) / (End - Start);
    }

    private static readonly Column[] legs = [Column.Thigh, Column.Knee, Column.Foot, Column.FootSize];
    private static readonly Column[] arms = [Column.Arm, Column.Elbow, Column.Wrist], upperBody = [Column.Lean, Column.Head, Column.Twist, Column.Drag];

    private readonly Pose leg = new();
    /// <summary>Where the soles are, from the floor point.</summary>
    private readonly Vector2[] feet = new Vector2[2];
    private Gait? gait;
    private Beginning? first;
    private Side standing;
    /// <summary>The distance covered since the standing foot touched the floor, and the length of the leap when it leaves the floor.</summary>
    private float gone, leap;
    /// <summary>How much the body takes part: 0 when creeping, 1 when running.</summary>
    private float effort = 1;
    /// <summary>How far the clip is for a fighter without legs, who glides.</summary>
    private float glided;

    /// <summary>Continues the walk, or begins one.</summary>
    /// <param name="way">The distance since the last call; below 0 for backwards.</param>
    /// <param name="speed">The distance in one game frame.</param>
    /// <param name="last">The pose before.</param>
    public void Go(Gait walk, float way, float speed, Pose last, Skeleton bones)
    {
        const float slow = .03f, fast = .14f, grows = .18f;
        effort += (Math.Clamp((MathF.Abs(speed) - slow) / (fast - slow), 0, 1.2f) * (way < 0 ? .5f : 1) - effort) * grows;
        glided = (glided + way / GlideLength + 1) % 1;
        if (gait != walk || first != null && first.IsBackward != way < 0) Begin(walk, speed, last, bones);
        gone += way;
        float whole = walk.Length(standing) + leap, end = first?.End ?? (way < 0 ? 0 : whole);
        if (way < 0 ? gone >= end : gone <= end) return;
        gone -= end;
        (standing, first) = (1 - standing, null);
        leap = Leap(walk, speed);
        whole = walk.Length(standing) + leap;
        gone = Math.Clamp(way < 0 ? gone + whole : gone, 0, whole);
    }

    public void Stop() => (gait, effort) = (null, .2f);

    /// <summary>A fighter who was put there starts where the clip is.</summary>
    public void Put(Gait walk, float fraction)
    {
        standing = fraction % 1 < .5f == walk.Touch(Side.Near) < .5f ? Side.Near : Side.Far;
        (gait, first, leap, effort, glided) = (walk, null, 0, 1, fraction % 1);
        gone = fraction % .5f * 2 * walk.Length(standing);
    }

    /// <summary>Both feet start from where they are. The one that can stay behind longest stands, unless it is far away, as after a kick.</summary>
    private void Begin(Gait walk, float speed, Pose last, Skeleton bones)
    {
        const float farAway = 1;
        bones.Take(last);
        Vector2 near = bones.At(Joint.Foot), far = bones.At(Joint.FarFoot), up = new(0, bones.Ankle);
        bool isBackward = speed < 0;
        standing = Room(Side.Near, near.X) > Room(Side.Far, far.X) ? Side.Near : Side.Far;
        gait = walk;
        gone = walk.First(standing) - (standing == Side.Near ? near : far).X;
        leap = Leap(walk, speed);
        float shortest = walk.Length(standing) / 2;
        first = new(gone, isBackward ? MathF.Min(0, gone - shortest) : MathF.Max(walk.Length(standing) + leap, gone + shortest),
            (standing == Side.Near ? far : near) - up);

        float Room(Side side, float ahead) => MathF.Abs(ahead) > farAway ? -farAway : isBackward ? walk.First(side) - ahead : ahead - walk.Last(side);
    }

    private float Leap(Gait walk, float speed) => Math.Clamp(MathF.Abs(speed) * Quickest - walk.Length(standing), 0, walk.Length(standing) * LongestLeap);

    /// <summary>Takes the body from the clip at this point of the step, and puts the feet where the distance covered has them.</summary>
    public void Pose(Clip clip, Skeleton bones, Pose into)
    {
        if (!bones.HasLegs)
        {
            clip.At(glided, bones, into);
            Swing(into, clip.Rest);
            return;
        }
        Gait walk = clip.Gait(bones);
        Side carried = 1 - standing;
        float length = walk.Length(standing), whole = length + leap, flown = first is { IsBackward: true } ? 0 : MathF.Max(0, gone - length);
        clip.At((walk.Touch(standing) + .5f * Math.Clamp(gone / whole, 0, 1)) % 1, bones, into);
        Swing(into, clip.Rest);
        if (flown == 0) Stand(clip, walk, bones, into);
        else
        {
            float share = MathF.Min(1, flown / leap);
            into.HipHeight = into[Column.Y] + Forms.Blend(walk.Leaving(standing), walk.Touching(carried), share)
                + Bounce * 4 * share * (1 - share) * MathF.Min(1, leap / length);
            Carry(clip, walk, standing, flown / (2 * leap + walk.Length(carried)), bones, into);
        }
        Carry(clip, walk, carried, first switch
        {
            null => (leap + gone) / (leap + whole),
            { IsBackward: true } => 1 - first.Share(gone),
            _ => first.Share(gone),
        }, bones, into);
        PutFeet(into, bones);
    }

    /// <summary>The faster the fighter, the more the body takes part: arms swing, shoulders turn, the body leans forward.</summary>
    private void Swing(Pose into, Pose? rest)
    {
        if (rest == null) return;
        foreach (Column column in upperBody) into[column] = Forms.Blend(rest[column], into[column], effort);
        foreach (Side side in (ReadOnlySpan<Side>)[Side.Near, Side.Far])
            foreach (Column column in arms) into[side, column] = Forms.Blend(rest[side, column], into[side, column], effort);
        into[Column.NearArmBehind] = MathF.Max(rest[Column.NearArmBehind], into[Column.NearArmBehind]);
    }

    /// <summary>Puts the feet where the steps have them, after something else has changed the pose.</summary>
    public void PutFeet(Pose pose, Skeleton bones)
    {
        if (!bones.HasLegs) return;
        bones.PutFoot(pose, Side.Near, feet[0]);
        bones.PutFoot(pose, Side.Far, feet[1]);
    }

    /// <summary>A walking fighter rises over the standing foot, a running one bends the knee.</summary>
    private void Stand(Clip clip, Gait walk, Skeleton bones, Pose into)
    {
        float length = walk.Length(standing), share = Math.Clamp(gone / length, 0, 1);
        float low = Forms.Blend(walk.Touching(standing), walk.Leaving(standing), share);
        TakeLeg(clip, standing, walk.Touch(standing) + .5f * share, bones, into);
        into.HipHeight = into[Column.Y] + low + (bones.Carried(into, standing) - low) * Math.Clamp(1 - 2 * leap / length, .2f, .5f);
        feet[(int)standing] = new(walk.First(standing) - gone, 0);
    }

    /// <summary>Moves a foot ahead. When it leaves the floor and when it touches it, it is almost as fast as the floor that passes under it.</summary>
    private void Carry(Clip clip, Gait walk, Side side, float share, Skeleton bones, Pose into)
    {
        share = Math.Clamp(share, 0, 1);
        TakeLeg(clip, side, walk.Touch(side) + .5f + .5f * share, bones, into);
        float left = 1 - share, passing = -.45f * (2 * leap + walk.Length(1 - side)), up = Clear * MathF.Min(1, 5 * MathF.Min(share, left));
        Vector2 from = new(walk.Last(side), 0), to = new(walk.First(side), 0);
        if (side != standing && first is { IsBackward: true }) to = first.Other;
        else if (side != standing && first != null) from = first.Other;
        Vector2 foot = from * (left * left * (1 + 2 * share)) + to * (share * share * (3 - 2 * share));
        feet[(int)side] = new(foot.X + passing * share * left * (left - share),
            MathF.Max(MathF.Max(foot.Y, up), into.HipHeight!.Value - bones.Reach(into, side)));
    }

    private void TakeLeg(Clip clip, Side side, float fraction, Skeleton bones, Pose into)
    {
        clip.At(fraction % 1, bones, leg);
        foreach (Column column in legs) into[side, column] = leg[side, column];
    }
}
