using System.Numerics;
using Strovia.Desktop.Drawing;
using Strovia.Desktop.Fighters;
using Strovia.Engine;
using Strovia.Game.core;
using Strovia.Game.fight;
using Strovia.Game.match;
using Strovia.Game.stage;

namespace Strovia.Desktop;

/// <summary>
/// Who strikes or holds whom must be seen, though the fight lets bodies stand in each other: whoever is hit stands between the body of his
/// opponent and what hits him, and for that moment both are drawn farther apart.
/// </summary>
internal sealed partial class WorldPainter
{
    private const int DazzledFrames = 2;
    private const float FarAway = 100;

    private static readonly Vec3 middleOfBody = new(0, 1.3f);

    /// <summary>Whoever is hit, and by whom.</summary>
    private readonly Dictionary<Figure, Figure> strikers = [];

    /// <summary>Whoever is held or thrown, and by whom.</summary>
    private readonly Dictionary<Figure, Figure> thrown = [];

    /// <summary>Whoever was thrown and hasn't come down yet.</summary>
    private readonly HashSet<Figure> flying = [];

    /// <summary>How far from their places they shall be drawn.</summary>
    private readonly Dictionary<Figure, Vec2> asides = [];

    /// <summary>For a moment a blow makes them white.</summary>
    private readonly HashSet<Figure> dazzled = [];

    /// <summary>While a blow holds both: who hits and who is hit.</summary>
    private readonly HashSet<Figure> hitting = [], shaken = [];

    private readonly HashSet<Figure> dizzy = [];

    /// <summary>In a crowd the player's own.</summary>
    private Figure? own;

    /// <summary>What the beaten held in their hands.</summary>
    private readonly Dictionary<Figure, LostThing[]> lost = [];

    private void FindBlows()
    {
        FindBeaten();
        own = IsCrowd && Player.GetMyPlayer() is { } me ? FigureOf(me) : null;
        strikers.Clear();
        thrown.Clear();
        flying.Clear();
        asides.Clear();
        dazzled.Clear();
        hitting.Clear();
        shaken.Clear();
        foreach (GameObj victim in GameObj.fighterList)
        {
            if (FigureOf(victim) is not { } struck || OpponentOf(victim) is not { } by || FigureOf(by) is not { } striker) continue;
            bool isHeld = victim.state == GameObj.ST_GRABBED;
            if (isHeld || victim.state == GameObj.ST_VICTIMFLY) thrown[struck] = striker;
            else strikers[struck] = striker;
            if (victim.state == GameObj.ST_VICTIMFLY) flying.Add(struck);
            if (victim.shakeFrame > Math.Max(0, victim.shakeDelay - DazzledFrames) && !victim.isBlockState(victim.state)) dazzled.Add(struck);
            if (victim.shakeFrame > 0)
            {
                hitting.Add(striker);
                shaken.Add(struck);
            }
            if (!isHeld) PutApart(victim, struck, by, striker);
            else if (MoveClips.HeldApart(HoldOf(victim, by)) is var apart) asides[struck] = new(by.Facing * apart.X, apart.Y);
        }
        if (uiFrameManager.isGameOver()) LineUpWinners();
        else if (IsCrowd) SpreadCrowd();
    }

    /// <summary>In a crowd whoever does nothing stands in nobody: he gives way to all round him, but for the player's own, who is where he is.</summary>
    private void SpreadCrowd()
    {
        const float sideBySide = 1.6f, sameHeight = 1, most = .55f;
        foreach (GameObj idle in GameObj.fighterList)
        {
            if (!idle.isNeutral() || idle == Player.GetMyPlayer() || FigureOf(idle) is not { } figure || asides.ContainsKey(figure)) continue;
            float push = 0;
            foreach (GameObj other in GameObj.fighterList)
            {
                Vec3 way = idle.Place - other.Place;
                float gap = MathF.Abs(way.x);
                if (other == idle || other.state == other.introState || gap >= sideBySide || MathF.Abs(way.y) >= sameHeight) continue;
                // Nothing where both are in one place, so that nobody leaps when one walks past the other.
                push += MathF.Sign(way.x) * (MathF.Sqrt(gap * sideBySide) - gap);
            }
            if (push != 0) StandAside(idle, figure, Math.Clamp(push, -most, most));
        }
    }

    private void FindBeaten()
    {
        dizzy.Clear();
        foreach (GameObj fighter in GameObj.fighterList)
        {
            if (FigureOf(fighter) is not { } figure) continue;
            if (fighter.state == GameObj.ST_DIZZY) dizzy.Add(figure);
            bool isBeaten = fighter.hp <= 0 && fighter.isDieState() && fighter.state != GameObj.ST_GRABBED;
            if (!isBeaten) lost.Remove(figure);
            else if (fighter.shakeFrame == 0 && !lost.ContainsKey(figure) && World.Exists(fighter.shadow)
                && motions.TryGetValue(figure, out FigureMotion? motion) && FindFigure(figure.Id) is { } baked)
                lost[figure] = LostThing.Of(baked, motion.Drawn, PlaceOf(figure.node), fighter.vel, fighter.shadow.Position.y);
        }
        foreach (Figure gone in lost.Keys.Where(static figure => !World.Exists(figure)).ToArray()) lost.Remove(gone);
    }

    private void DrawLost(in Matrix3x2 world)
    {
        foreach (var (figure, things) in lost)
            if (FindFigure(figure.Id) is { } baked)
                foreach (LostThing thing in things) figurePainter.DrawThing(baked, thing.Joint, thing.Place() * world);
    }

    /// <summary>They pose for a picture: nobody stands in a team mate.</summary>
    private void LineUpWinners()
    {
        const float sideBySide = 1.6f, sameFloor = .5f;
        GameObj[] winners = [.. GameObj.fighterList.Where(static f => World.Exists(f) && f.hp > 0).OrderBy(static f => f.Place.x)];
        for (int i = 0; i < winners.Length;)
        {
            int first = i;
            float right = winners[i].Place.x, moved = 0;
            for (i++; i < winners.Length && winners[i].Place.x < right + sideBySide && MathF.Abs(winners[i].Place.y - winners[first].Place.y) < sameFloor; i++)
                moved += (right += sideBySide) - winners[i].Place.x;
            float place = winners[first].Place.x - moved / (i - first);
            for (int j = first; i - first > 1 && j < i; j++, place += sideBySide)
                if (FigureOf(winners[j]) is { } figure) StandAside(winners[j], figure, place - winners[j].Place.x);
        }
    }

    /// <summary>Nobody stands over a pit.</summary>
    private void StandAside(GameObj fighter, Figure figure, float way)
    {
        const float foot = .3f, step = .1f;
        Vec3 there = fighter.Place + new Vec3(way + foot * MathF.Sign(way), step);
        if (MathF.Abs(Common.getGroundPos(there, 1).y - fighter.Place.y) < step) asides[figure] = new(way, 0);
    }

    private static HoldPose HoldOf(GameObj victim, GameObj by)
    {
        Vec3 way = victim.Place - by.Place;
        return new(way.x * by.Facing, way.y, victim.node.Euler.z * by.Facing, -1, false);
    }

    private void PutApart(GameObj victim, Figure struck, GameObj by, Figure striker)
    {
        // World units: two bodies side by side, the most that a picture lies beside its fighter, and how high above the other nobody is in the way.
        const float sideBySide = 1.9f, mostAside = .7f, above = 2.2f;
        Vec3 way = victim.node.ToWorld(middleOfBody) - by.node.ToWorld(middleOfBody);
        // If one stands in the other, the victim gives way to where he flies, or where the blow sends him.
        float side = MathF.Sign(MathF.Abs(way.x) > .5f ? way.x : MathF.Abs(victim.vel.x) > .02f ? victim.vel.x : by.Facing);
        float high = MathF.Min(1, MathF.Abs(way.y) / above), between = way.x + HeadAhead(struck) * victim.Facing - HeadAhead(striker) * by.Facing;
        float missing = sideBySide * MathF.Sqrt(1 - high * high) - between * side;
        if (missing <= 0) return;
        asides[struck] = new(side * MathF.Min(mostAside, missing * .6f), 0);
        if (!by.isNeutral() && strikers.ContainsKey(struck)) asides[striker] = new(-side * MathF.Min(mostAside, missing * .4f), 0);
    }

    /// <summary>Who holds him or has hit him. Projectiles are gone when they have hit: then it's the opponent who may stand in his way.</summary>
    private static GameObj? OpponentOf(GameObj victim)
    {
        if (victim.state == GameObj.ST_GRABBED) return victim.objGrabber;
        if (victim.state != GameObj.ST_VICTIMFLY && !victim.isHurtState(victim.state) && !victim.isBlockState(victim.state)) return null;
        if (victim.objAttacker is { IsFighter: true } by && by != victim) return by;
        GameObj? nearest = null;
        foreach (GameObj other in GameObj.fighterList)
            if (other.teamID != victim.teamID && (nearest == null || Vec3.Distance(other.Place, victim.Place) < Vec3.Distance(nearest.Place, victim.Place)))
                nearest = other;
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
        if (motions.TryGetValue(figure, out FigureMotion? motion))
            figure.Aside = motion.Aside(figure.node.Position, asides.GetValueOrDefault(figure), thrown.ContainsKey(figure),
                isCaught: figure.node.Get<Animator>()?.Clip == "grabbed",
                own: FighterOf(figure.node) is Player { isAI: false, ctrl.ctrlType: 0 } afar ? afar.vel : null) + new Vec2(0, motion.IsGone ? FarAway : 0);
        return PlaceOf(figure, figure.Aside);
    }

    /// <summary>
    /// How far a burst lies from where the fight says: where bodies are boxes, it may have met one that is drawn elsewhere. It goes to the nearest
    /// point of him as the blow bends him, and for a moment he pulls it along.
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
        Vec2 aside = thrown.ContainsKey(victim) ? victim.Aside : asides.GetValueOrDefault(victim);
        Matrix3x2 body = Matrix3x2.CreateScale(baked.Fighter.Scale) * PlaceOf(victim.node) * Matrix3x2.CreateTranslation(aside.x, aside.y);
        if (!Matrix3x2.Invert(body, out Matrix3x2 toBody)) return burst.Beside;
        Vec3 place = burst.node.Position;
        Vector2 now = new(place.x + burst.Beside.x, place.y + burst.Beside.y);
        Vector2 way = Vector2.Transform(baked.Bones.Nearest(Vector2.Transform(now, toBody)), body) - now;
        float far = way.Length(), most = age < settles ? 0 : slack;
        if (far > most) burst.Beside += new Vec2(way.X, way.Y) * (1 - most / far);
        return burst.Beside;
    }

    /// <summary>What the one who holds him has put over his head. The victim has just been drawn.</summary>
    private void DrawGiven(Figure victim, in Matrix3x2 place)
    {
        if (!thrown.TryGetValue(victim, out Figure? holder) || FindFigure(holder.Id) is not { } baked || FindFigure(victim.Id) is not { } wearer
            || holder.node.Get<Animator>() is not { } animator || baked.Clip(animator.Clip)?.LashAt(animator.Time) is not { Ends.Length: 0 } given) return;
        batch.Draw(baked.Strands[given.Strand].Tip!,
            Matrix3x2.CreateScale(wearer.Bones.HeadRadius) * wearer.Bones[Joint.Head] * Matrix3x2.CreateScale(wearer.Fighter.Scale) * place, Tint.None);
    }

    /// <summary>The fists, feet, weapons and tongues that have just struck, over whom they meet and over the spark.</summary>
    private void DrawStriking(in Matrix3x2 world)
    {
        foreach (Figure striker in strikers.Values)
        {
            if (!motions.TryGetValue(striker, out FigureMotion? motion) || FindFigure(striker.Id) is not { } baked
                || striker.node.Get<Animator>() is not { } animator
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
