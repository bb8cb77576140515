using System.Numerics;
using Strovia.Desktop.Drawing;
using Strovia.Desktop.Fighters;
using Strovia.Engine;

namespace Strovia.Desktop;

/// <summary>What a blow shows: its hit effect, the fist over it, and what knocked-out fighters have dropped.</summary>
internal sealed partial class WorldPainter
{
    private void DrawLost(in Matrix3x2 world)
    {
        foreach (Actor actor in cast.Beaten)
            if (FindFigure(actor.Figure.Id) is { } baked)
                foreach (LostThing thing in actor.Lost!) figurePainter.DrawThing(baked, thing.Joint, thing.Place() * world);
    }

    /// <summary>
    /// The offset of a hit effect. The fight places it by the hurt box, but the body may be drawn elsewhere. So it moves to the nearest point of
    /// the body, in the pose in which the blow bends it, and follows that for a moment.
    /// </summary>
    private Vec2 BesideBody(SpriteRenderer burst)
    {
        const float settles = 3 * World.StepSeconds, follows = 12 * World.StepSeconds, slack = .3f;
        if (burst.Met is not { } victim || !World.Exists(victim) || burst.node.Get<Animator>() is not { Speed: > 0 } life) return burst.Beside;
        float age = life.Time / life.Speed;
        if (age > follows || FindFigure(victim.Id) is not { } baked || victim.node.Get<Animator>() is not { } animator
            || baked.Clip(animator.Clip == "hurt" ? victim.Recoil : animator.Clip) is not { } clip) return burst.Beside;
        clip.At(animator.Time, baked.Bones, actor);
        baked.Bones.Take(actor);
        Actor met = cast.Of(victim);
        Vec2 aside = met.IsCarried ? victim.Aside : met.Aside ?? default;
        Matrix3x2 body = Matrix3x2.CreateScale(baked.Fighter.Scale) * Glide.PlaceOf(victim.node) * Matrix3x2.CreateTranslation(aside.x, aside.y);
        if (!Matrix3x2.Invert(body, out Matrix3x2 toBody)) return burst.Beside;
        Vec3 place = burst.node.Position;
        Vector2 now = new(place.x + burst.Beside.x, place.y + burst.Beside.y);
        Vector2 way = Vector2.Transform(baked.Bones.Nearest(Vector2.Transform(now, toBody)), body) - now;
        float far = way.Length(), most = age < settles ? 0 : slack;
        if (far > most) burst.Beside += new Vec2(way.X, way.Y) * (1 - most / far);
        return burst.Beside;
    }

    /// <summary>Draws what the holding opponent has put over his head. The victim has just been drawn.</summary>
    private void DrawGiven(Actor victim, in Matrix3x2 place)
    {
        if (victim is not { IsCarried: true, Opponent: { Animator: { } animator } holder } || FindFigure(holder.Figure.Id) is not { } baked
            || FindFigure(victim.Figure.Id) is not { } wearer || baked.Clip(animator.Clip)?.LashAt(animator.Time) is not { Ends.Length: 0 } given) return;
        batch.Draw(baked.Strands[given.Strand].Tip!,
            Matrix3x2.CreateScale(wearer.Bones.HeadRadius) * wearer.Bones[Joint.Head] * Matrix3x2.CreateScale(wearer.Fighter.Scale) * place, Tint.None);
    }

    /// <summary>Draws the fists, feet, weapons and tongues that have just struck once more, over the victim and the hit effect.</summary>
    private void DrawStriking(in Matrix3x2 world)
    {
        foreach (Actor victim in cast.Fighters)
        {
            if (victim is not { Plight: Plight.Struck, Opponent: { Motion: { } motion, Animator: { } animator } striker }
                || FindFigure(striker.Figure.Id) is not { } baked || baked.Clip(animator.Clip) is not { } clip) continue;
            Matrix3x2 place = striker.Place * world;
            strandPainter.Draw(baked, clip, animator.Time, motion.Drawn, place, Tint.None);
            if (clip.SwingAt(animator.Time) is not { } swing) continue;
            figurePainter.DrawLimbs(baked, motion.Drawn, place, swing.Joint switch
            {
                Joint.Hand => [Joint.Forearm, Joint.Hand],
                Joint.Forearm => [Joint.UpperArm, Joint.Forearm, Joint.Hand],
                Joint.FarShin => [Joint.FarThigh, Joint.FarShin, Joint.FarFoot],
                Joint.FarHand => [Joint.FarForearm, Joint.FarHand],
                Joint.FarFoot => [Joint.FarShin, Joint.FarFoot],
                _ => [Joint.Head, Joint.HeadTail],
            });
        }
    }
}
