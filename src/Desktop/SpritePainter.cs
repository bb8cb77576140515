using System.Diagnostics;
using System.Numerics;
using Strovia.Desktop.Arenas;
using Strovia.Desktop.Drawing;
using Strovia.Desktop.Effects;
using Strovia.Desktop.Fighters;
using Strovia.Engine;
using Strovia.Game.stage;

namespace Strovia.Desktop;

/// <summary>Draws the sprites of a fight: shadows, projectiles, effects and things that lie about.</summary>
internal sealed class SpritePainter
{
    private const float FramesASecond = 1 / World.StepSeconds;
    private const int LongestTrail = 12, MostTouches = 32;
    private const double SecondsKept = 60;

    /// <summary>What is kept of a sprite from frame to frame.</summary>
    private sealed class Memory
    {
        public double Born = World.GameSeconds;
        public double LastStep;
        public int Places;
        public readonly Vector2[] Trail = new Vector2[LongestTrail];
    }

    private readonly record struct Touch(string Name, Vec3 Place, bool FacesLeft, double Born);

    private readonly List<Touch> touches = [];
    private readonly Cast cast;
    private readonly QuadBatch batch;
    private readonly EffectPainter effects;
    private readonly Primitives shapes;
    private readonly Stock<(string Name, string Owner), Ready> pictures;
    private readonly Dictionary<(string Name, string Clip, string Owner), string> names = [];
    private readonly Dictionary<(string Name, int Page), string> pages = [];
    private readonly Dictionary<SpriteRenderer, Memory> memories = [];
    private readonly Vector2[] points = new Vector2[LongestTrail];
    private readonly float[] widths = new float[LongestTrail];

    /// <summary>Each has its own atlas: changing a texture that is being drawn would delay the frame.</summary>
    internal sealed record Ready(BakedEffect Effect, ShotMotion Motion, Atlas Atlas) : IDisposable { public void Dispose() => Atlas.Dispose(); }

    public SpritePainter(Cast cast, QuadBatch batch, Lettering letters, Primitives shapes, Action<string, string, float, Matrix3x2> drawFigure)
    {
        (this.cast, this.batch, this.shapes) = (cast, batch, shapes);
        effects = new(batch, letters, shapes) { DrawFigure = drawFigure };
        pictures = new(key => () => Bake(key.Name, key.Owner), SecondsKept);
    }

    public bool IsReady => pictures.IsReady;

    /// <summary>Effects that any fight may need at any moment.</summary>
    private static readonly string[] usual =
        ["lookHitLight", "lookHitHeavy", "fxHit0", "fxHit1", "fxBlock0", "fxSuper1", "lookKO", "superKO", "fxFall0", "lookThud", "fxCrit0"];
    private int rehearsed, frame;

    /// <summary>
    /// Bakes the usual effects ahead. While doors hide the beginning of the first fight, it also draws each of their frames and takes that back:
    /// a blow shows a dozen shapes that are baked on first use, which would delay its frame.
    /// </summary>
    public void Rehearse()
    {
        const double milliseconds = 4;
        foreach (string name in usual) pictures.Get((name, ""));
        long begun = Stopwatch.GetTimestamp();
        while (rehearsed < usual.Length && pictures.Get((usual[rehearsed], "")) is var (effect, _, _)
            && Stopwatch.GetElapsedTime(begun).TotalMilliseconds < milliseconds)
        {
            var drawn = batch.Length;
            foreach (bool isBehind in (bool[])[true, false]) effects.Draw(effect, frame, Matrix3x2.CreateScale(FramesASecond), Rgba.White, isBehind);
            batch.TakeBack(drawn);
            if (++frame >= effect.Block.Frames) (rehearsed, frame) = (rehearsed + 1, 0);
        }
    }

    internal static Ready Bake(string name, string owner)
    {
        var atlas = new Atlas(512);
        BakedEffect effect;
        if (Block.Named(name.Split(':')[0]) is { } block)
        {
            string of = block.Word("of");
            bool isBorrowed = owner == "" || (of != "" && of != IdOf(owner));
            effect = new BakedEffect(name, isBorrowed ? null : Fighter.Dressed(owner), atlas);
        }
        else effect = new BakedEffect(PropArt.Bake(name, atlas) ?? throw new ArgumentException("there is no such picture."));
        atlas.Finish();
        return new(effect, new ShotMotion(effect.Block), atlas);
    }

    /// <summary>Shows an effect that is only visual; the simulation knows nothing of it.</summary>
    public void Add(string name, Vec3 place, bool facesLeft)
    {
        if (touches.Count < MostTouches) touches.Add(new(name, place, facesLeft, World.GameSeconds));
    }

    public void DrawTouches(in Matrix3x2 world)
    {
        for (int i = touches.Count - 1; i >= 0; i--)
        {
            Touch touch = touches[i];
            if (pictures.Get((touch.Name, "")) is not var (effect, _, _)) continue;
            float frame = (float)(World.GameSeconds - touch.Born) * FramesASecond;
            Matrix3x2 place = Matrix3x2.CreateScale(touch.FacesLeft ? -1 : 1, 1) * Matrix3x2.CreateTranslation(touch.Place.x, touch.Place.y) * world;
            if (frame < 0 || frame >= effect.Block.Frames) touches.RemoveAt(i);
            else effects.Draw(effect, frame, place, Rgba.White, isBehind: false);
        }
    }

    /// <summary>The fighter's id without the skin.</summary>
    private static string IdOf(string owner) => owner.Split('_', ':')[0];

    /// <summary>A clip and a fighter may have a picture of their own: "charQueenBall.land", "charMcDoogleBall.Shadow".</summary>
    private string NameOf(string name, string clip, string owner)
    {
        if (names.TryGetValue((name, clip, owner), out string? known)) return known;
        string[] own = [$"{name}.{clip}", $"{name}.{IdOf(owner)}"];
        return names[(name, clip, owner)] = own.FirstOrDefault(n => Block.Named(n) != null) ?? name;
    }

    /// <summary>A further frame of a flip-book animation: "charODog1.2".</summary>
    private string PageOf(string name, int page)
    {
        if (pages.TryGetValue((name, page), out string? known)) return known;
        return pages[(name, page)] = $"{name}.{page}";
    }

    /// <param name="isBehind">Only what lies behind the fighters, or only the rest.</param>
    public void Draw(SpriteRenderer sprite, in Matrix3x2 place, in Matrix3x2 world, bool isBehind)
    {
        if (sprite.Sprite is not { } picture || !sprite.Enabled || sprite.Color.a <= 0) return;
        if (picture.Name == "shadow")
        {
            if (isBehind) DrawShadow(sprite.node, place, sprite.Color.a);
            return;
        }
        Animator? animator = sprite.node.Get<Animator>();
        string clip = animator?.Clip ?? "", name = NameOf(picture.Name, clip, sprite.Owner);
        if (pictures.Get((name, sprite.Owner)) is not var (effect, motion, _)) return;
        if (!memories.TryGetValue(sprite, out Memory? memory)) memory = Remember(sprite);

        // Projectiles stand still in a hitstop; effects go on.
        float age = sprite.node.InParents<Weapon>() is { } shot ? shot.stateFrame : (float)(World.GameSeconds - memory.Born) * FramesASecond;
        float frame = effect.Block.Frames == 0 ? age : clip != "" ? animator!.Time * effect.Block.Frames : age % effect.Block.Frames;
        // Interpolated as figures are: in the slow motion of a knock-out a step takes two frames or more.
        if (animator is { PerStep: true, Speed: > 0 }) frame = MathF.Max(0, frame - 1 + World.StepShare);
        int page = (int)(age / motion.FramesEach) % motion.Pictures;
        if (page > 0) effect = pictures.Get((PageOf(name, page), sprite.Owner))?.Effect ?? effect;
        Matrix3x2 own = sprite.Mirrored ? Matrix3x2.CreateScale(-1, 1) * place : place;
        if (effect.Block.MirrorsNever && own.M11 < 0) (own.M11, own.M12) = (-own.M11, -own.M12);
        own = motion.At(frame) * own;
        if (!isBehind) DrawShine(effect, memory, sprite.node.Position, own, world);
        effects.Draw(effect, frame, own, sprite.Color, isBehind, seed: (int)(memory.Born * FramesASecond));
    }

    /// <summary>At the moment it fills the window and hides everything behind it.</summary>
    public bool Covers(SpriteRenderer sprite) => sprite.Sprite is { Sheet: "effects", Name: var name } && Block.Named(name) is { } block
        && block.Numbers("covers") is [var until] && sprite.node.Get<Animator>() is { } animator
        && animator.Time * block.Frames is >= 2 and var frame && frame < until
        && pictures.Has((name, sprite.Owner));

    private Memory Remember(SpriteRenderer sprite)
    {
        foreach (SpriteRenderer gone in memories.Keys.Where(s => !World.Exists(s)).ToArray()) memories.Remove(gone);
        return memories[sprite] = new();
    }

    /// <summary>The glow of a projectile, and the ribbon that it draws behind it.</summary>
    private void DrawShine(BakedEffect effect, Memory memory, Vec3 now, in Matrix3x2 place, in Matrix3x2 world)
    {
        if (effect.Glow is { } glow)
            batch.Draw(shapes.Glow, Matrix3x2.CreateScale(glow.Radius) * place, (glow.Colour * Tint.Opacity(.6f)).Added);
        if (effect.Trail is not { } trail) return;
        if (World.GameSeconds > memory.LastStep)
        {
            memory.LastStep = World.GameSeconds;
            Array.Copy(memory.Trail, 0, memory.Trail, 1, LongestTrail - 1);
            memory.Trail[0] = new(now.x, now.y);
            memory.Places = Math.Min(memory.Places + 1, LongestTrail);
        }
        int count = Math.Min(memory.Places, Math.Min(trail.Places, LongestTrail));
        if (count < 2) return;
        float half = trail.HalfWidth * new Vector2(place.M11, place.M12).Length();
        for (int i = 0; i < count; i++) points[i] = Vector2.Transform(memory.Trail[i], world);
        Ribbon(points.AsSpan(0, count), half, trail.Colour * Tint.Opacity(.84f));
        Ribbon(points.AsSpan(0, Math.Max(2, count * 7 / 10)), half * .4f, Tint.Opacity(.9f));
    }

    private void Ribbon(ReadOnlySpan<Vector2> places, float half, in Tint tint)
    {
        for (int i = 0; i < places.Length; i++) widths[i] = half * (1 - i / (places.Length - 1f));
        shapes.Ribbon(batch, places, widths.AsSpan(0, places.Length), tint);
    }

    /// <summary>The shadow stays on the floor and shrinks to half its size while its fighter rises.</summary>
    private void DrawShadow(Node shadow, in Matrix3x2 place, float opacity)
    {
        const float halfWidth = .45f, halfHeight = .055f, highest = 2;
        float above = 0, build = 1, aside = 0;
        foreach (Actor actor in cast.Fighters)
            if (actor.Fighter!.shadow == shadow)
            {
                Node visual = actor.Figure.node;
                above = visual.Position.y - shadow.Position.y;
                build = Math.Abs(visual.LocalScale.x) / .65f;
                if (actor.Figure.Aside.y > highest * 5) return;
                aside = actor.Figure.Aside.x;
            }
        float size = build * (1 - .5f * Math.Clamp(above / highest, 0, 1));
        batch.Draw(shapes.Disc, Matrix3x2.CreateScale(halfWidth * size, halfHeight * size) * Matrix3x2.CreateTranslation(aside, 0) * place,
            Tint.Of(Colours.Ink.Opacity(.3f * opacity)));
    }

    /// <summary>Throws away what hasn't been seen for long.</summary>
    public void Clean() => pictures.Clean();
}
