namespace Strovia.Desktop.Fighters;

/// <summary>How the feet move in a walking clip: each stands for one half of it and is carried ahead in the other half. Rig units.</summary>
internal sealed class Gait
{
    private readonly (float Touch, float First, float Last, float Touching, float Leaving)[] feet;

    public Gait(Clip clip, Skeleton bones)
    {
        var pose = new Pose();
        feet = [Foot(Side.Near), Foot(Side.Far)];

        (float, float, float, float, float) Foot(Side side)
        {
            var (start, middle) = (At(side, 0), At(side, .5f));
            return start.X > middle.X ? (0, start.X, middle.X, start.Height, middle.Height) : (.5f, middle.X, start.X, middle.Height, start.Height);
        }

        (float X, float Height) At(Side side, float fraction)
        {
            clip.At(fraction, bones, pose);
            bones.Take(pose);
            return (bones.At(Skeleton.Of(side, Joint.Foot)).X, bones.Carried(pose, side));
        }
    }

    /// <summary>When the foot touches the floor; half a clip later it leaves it.</summary>
    public float Touch(Side side) => feet[(int)side].Touch;

    /// <summary>How far ahead of the hips the foot touches the floor, and how far ahead it leaves it.</summary>
    public float First(Side side) => feet[(int)side].First;
    public float Last(Side side) => feet[(int)side].Last;

    /// <summary>The way of the hips over a standing foot.</summary>
    public float Length(Side side) => MathF.Max(.1f, First(side) - Last(side));

    /// <summary>The height of the hips at these two moments.</summary>
    public float Touching(Side side) => feet[(int)side].Touching;
    public float Leaving(Side side) => feet[(int)side].Leaving;
}
