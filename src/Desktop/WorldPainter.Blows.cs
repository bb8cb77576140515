using System.Numerics;
using Strovia.Desktop.Drawing;
using Strovia.Desktop.Fighters;
using Strovia.Engine;
using Strovia.Game.fight;

namespace Strovia.Desktop;

/// <summary>
/// Who strikes or holds whom must be seen, though the fight lets bodies stand in each other: whoever is hit stands between the body of his
/// opponent and what hits him, and for that moment both are drawn farther apart.
/// </summary>
internal sealed partial class WorldPainter
{
    /// <summary>World units: two bodies side by side, the most that a picture may lie beside its fighter, and heights at which nobody is in the way.</summary>
    private const float SideBySide = 1.9f, MostAside = .7f, Above = 1.7f;

    private static readonly Vec3 middleOfBody = new(0, 1.3f);

    private const int DazzledFrames = 2;
    private const float FarAway = 100;

    /// <summary>Whoever is hit, and by whom.</summary>
    private readonly Dictionary<Figure, Figure> strikers = [];
    private readonly Dictionary<Figure, Vec2> asides = [];
    private readonly HashSet<Figure> dazzled = [];

    /// <summary>Whoever is held or thrown, and by whom.</summary>
    private readonly Dictionary<Figure, Figure> thrown = [];

    private void FindBlows()
    {
        strikers.Clear();
        asides.Clear();
        dazzled.Clear();
        thrown.Clear();
        foreach (GameObj victim in GameObj.fighterList)
        {
            if (FigureOf(victim) is not { } struck || OpponentOf(victim) is not { } by || FigureOf(by) is not { } striker) continue;
            if (victim.state == GameObj.ST_GRABBED)
            {
                Vector2 apart = MoveClips.HeldApart(RigData.Hold(by.info.name, by.animName, by.animTime));
                asides[struck] = new(by.Facing * apart.X, apart.Y);
                thrown[struck] = striker;
                continue;
            }
            bool isThrown = victim.state == GameObj.ST_VICTIMFLY;
            if (isThrown) thrown[struck] = striker;
            else strikers[struck] = striker;
            if (victim.shakeFrame > Math.Max(0, victim.shakeDelay - DazzledFrames) && !victim.isBlockState(victim.state)) dazzled.Add(struck);
            Vec3 way = victim.node.ToWorld(middleOfBody) - by.node.ToWorld(middleOfBody);
            // Who stands in the other flies on as he does already, or where the blow sends him.
            float side = MathF.Sign(MathF.Abs(way.x) > .5f ? way.x : MathF.Abs(victim.vel.x) > .02f ? victim.vel.x : by.Facing);
            float high = MathF.Min(1, MathF.Abs(way.y) / Above), between = way.x + HeadAhead(struck) * victim.Facing - HeadAhead(striker) * by.Facing;
            float missing = SideBySide * MathF.Sqrt(1 - high * high) - between * side;
            if (missing <= 0) continue;
            asides[struck] = new(side * MathF.Min(MostAside, missing * .6f), 0);
            if (!by.isNeutral() && !isThrown) asides[striker] = new(-side * MathF.Min(MostAside, missing * .4f), 0);
        }
    }

    /// <summary>Who holds him or has hit him. Projectiles are gone when they have hit: then it's the opponent who may stand in his way.</summary>
    private static GameObj? OpponentOf(GameObj victim)
    {
        if (victim.state == GameObj.ST_GRABBED) return victim.objGrabber;
        if (victim.state != GameObj.ST_VICTIMFLY && !victim.isHurtState(victim.state) && !victim.isBlockState(victim.state)) return null;
        if (victim.objAttacker is { IsFighter: true } by && by != victim) return by;
        GameObj? nearest = null;
        foreach (GameObj other in GameObj.fighterList)
            if (other.teamID != victim.teamID && (nearest == null || Vec3.Distance(other.Place, victim.Place) < Vec3.Distance(nearest.Place, victim.Place))) nearest = other;
        return nearest;
    }

    private static Figure? FigureOf(GameObj fighter) => World.Exists(fighter) && World.Exists(fighter.objVisual) ? fighter.objVisual.Get<Figure>() : null;

    /// <summary>How far a step and a bow carry his head ahead.</summary>
    private float HeadAhead(Figure figure)
    {
        const float unit = .7f, upperBody = 1.2f;
        return motions.TryGetValue(figure, out FigureMotion? motion) ? unit * (motion.Pose[Column.X] + upperBody * Forms.Sin(motion.Pose[Column.Lean])) : 0;
    }

    /// <summary>Where a figure is drawn, which may be beside its place.</summary>
    private Matrix3x2 ShownPlaceOf(Figure figure)
    {
        if (motions.TryGetValue(figure, out FigureMotion? motion)) figure.Aside = motion.Aside(asides.GetValueOrDefault(figure)) + new Vec2(0, motion.IsGone ? FarAway : 0);
        return PlaceOf(figure) * Matrix3x2.CreateTranslation(figure.Aside.x, figure.Aside.y);
    }

    /// <summary>What the one who holds him has put over his head. The victim has just been drawn.</summary>
    private void DrawGiven(Figure victim, in Matrix3x2 place)
    {
        if (!thrown.TryGetValue(victim, out Figure? holder) || figures.Get(holder.Id) is not { } baked || figures.Get(victim.Id) is not { } wearer
            || holder.node.Get<Animator>() is not { } animator || baked.Clip(animator.Clip)?.LashAt(animator.Time) is not { Ends.Length: 0 } given) return;
        batch.Draw(baked.Strands[given.Strand].Tip!, Matrix3x2.CreateScale(wearer.Bones.HeadRadius) * wearer.Bones[Joint.Head] * Matrix3x2.CreateScale(wearer.Fighter.Scale) * place, Tint.None);
    }

    /// <summary>The fists, feet, weapons and tongues that have just struck, over whom they meet and over the spark.</summary>
    private void DrawStriking(in Matrix3x2 world)
    {
        foreach (Figure striker in strikers.Values)
        {
            if (!motions.TryGetValue(striker, out FigureMotion? motion) || figures.Get(striker.Id) is not { } baked || striker.node.Get<Animator>() is not { } animator
                || baked.Clip(animator.Clip) is not { } clip) continue;
            Matrix3x2 place = ShownPlaceOf(striker) * world;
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
