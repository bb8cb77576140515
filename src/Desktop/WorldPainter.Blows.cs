using System.Numerics;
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
    private const float SideBySide = 2.1f, MostAside = .7f, Above = 1.7f;

    /// <summary>Whoever is hit, and by whom.</summary>
    private readonly Dictionary<Figure, Figure> strikers = [];
    private readonly Dictionary<Figure, Vec2> asides = [];

    private void FindBlows()
    {
        strikers.Clear();
        asides.Clear();
        foreach (GameObj victim in GameObj.fighterList)
        {
            bool isHeld = victim.state == GameObj.ST_GRABBED;
            GameObj? by = isHeld ? victim.objGrabber : victim.isHurtState(victim.state) || victim.isBlockState(victim.state) ? victim.objAttacker : null;
            if (by is not { IsFighter: true } || by.isNeutral() || FigureOf(victim) is not { } struck || FigureOf(by) is not { } striker || struck == striker) continue;
            if (isHeld)
            {
                Vector2 apart = MoveClips.HeldApart(RigData.Hold(by.info.name, by.animName, by.animTime));
                asides[struck] = new(by.Facing * apart.X, apart.Y);
                continue;
            }
            strikers[struck] = striker;
            Vec3 way = victim.Place - by.Place;
            float side = way.x * by.Facing < -.5f ? -by.Facing : by.Facing;
            float high = MathF.Min(1, MathF.Abs(way.y) / Above), missing = SideBySide * MathF.Sqrt(1 - high * high) - way.x * side;
            if (missing <= 0) continue;
            asides[struck] = new(side * MathF.Min(MostAside, missing * .6f), 0);
            asides[striker] = new(-side * MathF.Min(MostAside, missing * .4f), 0);
        }
    }

    private static Figure? FigureOf(GameObj fighter) => World.Exists(fighter) && World.Exists(fighter.objVisual) ? fighter.objVisual.Get<Figure>() : null;

    /// <summary>Where a figure is drawn, which may be beside its place.</summary>
    private Matrix3x2 ShownPlaceOf(Figure figure)
    {
        if (motions.TryGetValue(figure, out FigureMotion? motion)) figure.Aside = motion.Aside(asides.GetValueOrDefault(figure));
        return PlaceOf(figure) * Matrix3x2.CreateTranslation(figure.Aside.x, figure.Aside.y);
    }

    /// <summary>The fists, feet and weapons that have just struck, over whom they meet and over the spark.</summary>
    private void DrawStriking(in Matrix3x2 world)
    {
        foreach (Figure striker in strikers.Values)
            if (motions.TryGetValue(striker, out FigureMotion? motion) && figures.Get(striker.Id) is { } baked && striker.node.Get<Animator>() is { } animator
                && baked.Clip(animator.Clip)?.SwingAt(animator.Time) is { } swing)
                figurePainter.DrawLimbs(baked, motion.Drawn, ShownPlaceOf(striker) * world, swing.Joint switch
                {
                    Joint.Hand => [Joint.Forearm, Joint.Hand],
                    Joint.FarHand => [Joint.FarForearm, Joint.FarHand],
                    Joint.FarFoot => [Joint.FarShin, Joint.FarFoot],
                    _ => [Joint.Head, Joint.HeadTail],
                });
    }
}
