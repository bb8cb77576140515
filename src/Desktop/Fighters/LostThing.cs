using System.Numerics;
using Strovia.Desktop.Drawing;
using Strovia.Engine;

namespace Strovia.Desktop.Fighters;

/// <summary>What a beaten fighter held: it leaves the hand, turns over in the air, bounces and stays where it lies. World units.</summary>
internal sealed class LostThing
{
    private const float Gravity = .011f, Bounce = .42f, Rub = .6f, Slow = .03f;

    private readonly Matrix3x2 shape;
    private readonly float floor, thin, wide;
    /// <summary>The angle in degrees at which the thing lies flat; half a turn more does too.</summary>
    private readonly float lies;
    private Vector2 place, speed;
    private float angle, turn;
    private double movedAt = World.GameSeconds;

    /// <param name="hand">Turns rig units around the hand into world units.</param>
    private LostThing(Joint joint, SKRect area, in Matrix3x2 hand, Vector2 speed, float floor)
    {
        var middle = new Vector2(area.MidX, area.MidY);
        (Joint, this.speed, this.floor) = (joint, speed, floor);
        place = Vector2.Transform(middle, hand);
        shape = Matrix3x2.CreateTranslation(-middle) * hand with { M31 = 0, M32 = 0 };
        float half = MathF.Sqrt(MathF.Abs(hand.GetDeterminant())) / 2;
        (thin, wide) = (MathF.Min(area.Width, area.Height) * half, MathF.Max(area.Width, area.Height) * half);
        turn = -MathF.Sign(speed.X) * 11;
        lies = (area.Height > area.Width ? 90 : 0) - MathF.Atan2(hand.M12, hand.M11) * 180 / MathF.PI;
    }

    public Joint Joint { get; }

    /// <param name="place">Turns local units of the fighter into world units.</param>
    public static LostThing[] Of(BakedFigure figure, Pose pose, Matrix3x2 place, Vec3 speed, float floor)
    {
        const float up = .1f, apart = .05f;
        figure.Bones.Take(pose);
        Matrix3x2 rig = Matrix3x2.CreateScale(figure.Fighter.Scale) * place;
        return [.. new[] { Joint.Hand, Joint.FarHand }.Where(hand => figure.Held(hand).Any()).Select((hand, i) =>
            new LostThing(hand, figure.Held(hand).Select(limb => limb.Picture.Area).Aggregate(SKRect.Union), figure.Bones[hand] * rig,
                new(speed.x * .7f + (i == 0 ? apart : -apart) * MathF.Sign(place.M11), up + speed.y * .4f), floor))];
    }

    /// <summary>Moves the thing up to now. The result turns rig units around the hand into world units.</summary>
    public Matrix3x2 Place()
    {
        double now = World.GameSeconds + World.StepShare * World.StepSeconds;
        for (float left = Math.Clamp((float)(now - movedAt) / World.StepSeconds, 0, 10); left > 0; left--) Move(MathF.Min(1, left));
        movedAt = now;
        return shape * Matrix3x2.CreateRotation(angle * MathF.PI / 180) * Matrix3x2.CreateTranslation(place);
    }

    private void Move(float steps)
    {
        speed.Y -= Gravity * steps;
        place += speed * steps;
        angle += turn * steps;
        float lowest = floor + Forms.Blend(thin, wide, MathF.Abs(Forms.Sin(angle - lies)));
        if (place.Y > lowest) return;
        place.Y = lowest;
        speed = speed.Y < -Slow ? new(speed.X * Rub, -speed.Y * Bounce) : default;
        turn *= Rub;
        if (speed != default) return;
        turn = 0;
        angle += MathF.IEEERemainder(lies - angle, 180) * .3f * steps;
    }
}
