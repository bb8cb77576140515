namespace Strovia.Desktop.Fighters;

/// <summary>What a figure shows in a drawn frame, and how it came there.</summary>
/// <param name="Steps">Game frames since the last one; 0 while the game is paused.</param>
/// <param name="IsPut">The figure was put somewhere else, or is another fighter now: there is nothing to interpolate from.</param>
/// <param name="Hits">The fighter's blow has just hit.</param>
/// <param name="IsHit">A blow has just hit the fighter, who may have blocked it.</param>
internal readonly record struct Moment(string Clip, float Time, float Steps, bool IsPut, bool Hits, bool IsHit);

/// <summary>
/// Interpolates poses, as <see cref="Glide"/> does positions, and blends from one clip into the next within a few game frames (cross-fade). A blow is
/// at its target at the moment of the hit, and a fighter who is hit shows it at once.
/// </summary>
internal sealed class PoseGlide
{
    /// <summary>Game frames from one clip into the next: as a rule, with a long way for an arm, into a blow that lands at once, in a somersault.</summary>
    private const float Usual = 6, Longest = 11, Quickest = 4, Somersault = 12;
    /// <summary>Degrees that an arm turns in a game frame, if there is time.</summary>
    private const float ArmTurn = 17;
    /// <summary>
    /// Some clips run backwards. A clip whose time goes back by more than this has begun anew. A held fighter whose time jumps ahead is being tossed.
    /// </summary>
    private const float Back = .06f, Tossed = .03f;

    private readonly Pose before = new(), now = new(), missing = new(), between = new();
    private readonly Shuffle shuffle = new();
    private Moment last = new("", 0, 0, IsPut: true, Hits: false, IsHit: false);
    /// <summary>The share of the transition into the clip that is left, the somersault still to turn for it, and the share of that which is done.</summary>
    private float left, roll, rolled, usual = Usual;

    /// <summary>The pose at the last game frame.</summary>
    public Pose Now => now;

    /// <param name="goal">The pose that the clip asks for.</param>
    /// <param name="walk">The steps of a walking fighter.</param>
    public void Step(in Moment moment, Pose goal, Clip clip, Stride? walk, Skeleton bones)
    {
        bool isOther = moment.Clip != last.Clip, isTossed = moment.Clip == "grabbed" && moment.Time > last.Time + Tossed;
        bool isNew = isOther || isTossed || moment.Time < last.Time - Back;
        bool isStill = moment.Steps == 0, isPut = moment.IsPut || last.Clip == "" || isStill && (isOther || moment.Time != last.Time);
        if (isStill && !isPut) return;
        bool isHit = moment.IsHit || (moment.Clip == "hurt" ? isNew : isOther && moment.Clip is "grabbed" or "die");
        bool strikes = clip.SwingAt(moment.Time) != null || clip.LashAt(moment.Time) != null;
        last = moment;
        if (isPut || isHit || moment.Hits && strikes) left = roll = 0;
        else if (isNew) SetOut(goal, bones);
        before.Copy(now);
        now.Copy(goal);
        now[Column.Lift] = 0;       // FigureMotion adds the height in a jump
        GoOn(moment.Steps, clip.Warning, walk, bones);
        if (isPut || isHit || strikes) before.Copy(now);
        else before.TurnTo(now);
    }

    /// <summary>A game frame without any movement.</summary>
    public void Rest() => before.Copy(now);

    private void SetOut(Pose goal, Skeleton bones)
    {
        shuffle.Begin(now, goal, bones);
        missing.TakeDifference(now, goal, bones);
        (left, roll, rolled) = (1, missing[Column.Spin], 0);
        missing[Column.Spin] = 0;
        usual = Math.Clamp(MathF.Max(MathF.Abs(missing[Side.Near, Column.Arm]), MathF.Abs(missing[Side.Far, Column.Arm])) / ArmTurn, Usual, Longest);
        // A fighter who enters the middle of a somersault does all of it.
        bool isUpright = MathF.Abs(MathF.IEEERemainder(now[Column.Spin], 360)) < 45;
        if (isUpright && MathF.Abs(roll) > 90) roll = -(goal[Column.Spin] % 360);
    }

    private void GoOn(float steps, float warning, Stride? walk, Skeleton bones)
    {
        float pace = Math.Clamp(warning, Quickest, usual);
        left = MathF.Max(0, left - steps / pace);
        rolled = MathF.Min(1, rolled + steps / (MathF.Abs(roll) > 90 ? MathF.Min(MathF.Max(Quickest, warning), Somersault) : pace));
        now[Column.Spin] += roll * (1 - rolled * rolled * (3 - 2 * rolled));
        if (left == 0) return;
        shuffle.Aim(now, bones);
        now.Add(missing, left, bones);
        if (walk != null) walk.PutFeet(now, bones);
        else shuffle.PutFeet(now, 1 - left, bones);
    }

    /// <summary>The interpolated pose of this drawn frame.</summary>
    /// <param name="share">Of the way to the next game frame.</param>
    public Pose Shown(float share, Skeleton bones)
    {
        bones.Mix(before, now, share, between);
        (between.Face, between.NearHand, between.FarHand, between.IsOut) = (now.Face, now.NearHand, now.FarHand, now.IsOut);
        return between;
    }
}
