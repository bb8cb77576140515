namespace Strovia.Desktop.Fighters;

/// <summary>What a figure shows in this picture, and how it came there.</summary>
/// <param name="Steps">Of the clock since the last one; 0 while time stands still.</param>
/// <param name="IsPut">He is somewhere else all at once, or somebody else, and has no past.</param>
/// <param name="Hits">His blow has just hit somebody.</param>
/// <param name="IsHit">Somebody's blow has just hit him, though he may have blocked it.</param>
internal readonly record struct Moment(string Clip, float Time, float Steps, bool IsPut, bool Hits, bool IsHit);

/// <summary>
/// Carries a figure from pose to pose as Glide does from place to place: evenly between two steps of the clock, and within a few of them from
/// the last pose of a clip into the next one. A blow is where it hits when it hits, and whoever is hit shows it at once.
/// </summary>
internal sealed class PoseGlide
{
    /// <summary>Steps from one clip into the next: as a rule, with a long way for an arm, into a blow that lands at once, in a somersault.</summary>
    private const float Usual = 6, Longest = 11, Quickest = 4, Somersault = 12;
    /// <summary>Degrees that an arm turns in a step, if there is time.</summary>
    private const float ArmTurn = 17;
    /// <summary>Some clips run backwards. This is farther than they come in a step: the clip begins anew. Whoever is held is tossed ahead.</summary>
    private const float Back = .06f, Tossed = .03f;

    private readonly Pose before = new(), now = new(), missing = new(), between = new();
    private readonly Shuffle shuffle = new();
    private Moment last = new("", 0, 0, IsPut: true, Hits: false, IsHit: false);
    /// <summary>How much of the way into the clip is left, how far he still has to turn over for it, and how much of that he has done.</summary>
    private float left, roll, rolled, usual = Usual;

    /// <summary>As he is at the last step of the clock.</summary>
    public Pose Now => now;

    /// <param name="goal">Where the clip wants him.</param>
    /// <param name="walk">His steps, if he walks.</param>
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
        now[Column.Lift] = 0;       // his height above his place isn't the clip's to say
        GoOn(moment.Steps, clip.Warning, walk, bones);
        if (isPut || isHit || strikes) before.Copy(now);
        else before.TurnTo(now);
    }

    /// <summary>A step in which nothing moves him.</summary>
    public void Rest() => before.Copy(now);

    private void SetOut(Pose goal, Skeleton bones)
    {
        shuffle.Begin(now, goal, bones);
        missing.TakeDifference(now, goal, bones);
        (left, roll, rolled) = (1, missing[Column.Spin], 0);
        missing[Column.Spin] = 0;
        usual = Math.Clamp(MathF.Max(MathF.Abs(missing[Side.Near, Column.Arm]), MathF.Abs(missing[Side.Far, Column.Arm])) / ArmTurn, Usual, Longest);
        // Whoever comes into the middle of a somersault does all of it.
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

    /// <summary>The pose of this picture.</summary>
    /// <param name="share">Of the way to the next step.</param>
    public Pose Shown(float share, Skeleton bones)
    {
        bones.Mix(before, now, share, between);
        (between.Face, between.NearHand, between.FarHand, between.IsOut) = (now.Face, now.NearHand, now.FarHand, now.IsOut);
        return between;
    }
}
