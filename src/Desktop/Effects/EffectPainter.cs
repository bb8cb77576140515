using System.Numerics;
using Strovia.Desktop.Drawing;
using Strovia.Desktop.Fighters;
using Strovia.Engine;

namespace Strovia.Desktop.Effects;

/// <summary>Draws effects and projectiles (effects.md): their own picture, and layers that live for some of their frames.</summary>
internal sealed class EffectPainter(QuadBatch batch, Lettering letters, Primitives shapes)
{
    private const float Line = .028f, GlowStrength = .6f;
    /// <summary>Limit of the outline, as a share of the radius: otherwise vanishing dust would end as black dots.</summary>
    private const float ThickestLine = .3f;
    private const int RingParts = 72, ArcParts = 14;
    private const float LargeRing = 90;
    private static readonly Tint ink = Tint.Of(Colours.Ink);

    private readonly Vector2[] points = new Vector2[RingParts + 1];
    private readonly float[] widths = new float[RingParts + 1];

    /// <summary>Draws a figure of an effect: its name, clip and fraction.</summary>
    public Action<string, string, float, Matrix3x2>? DrawFigure { get; set; }

    /// <param name="frame">Age of the effect in game frames.</param>
    /// <param name="place">Turns units of the block, y upward, into window pixels.</param>
    /// <param name="isBehind">Only what lies behind the fighters, or only the rest.</param>
    /// <param name="colour">Tints the picture; the layers only take its opacity.</param>
    public void Draw(BakedEffect effect, float frame, in Matrix3x2 place, Rgba colour, bool isBehind, int seed = 0)
    {
        if (!isBehind && effect.Still != null) batch.Draw(effect.Still, place, Tint.Of(colour));
        foreach (BakedLayer baked in effect.Layers)
        {
            EffectLayer layer = baked.Layer;
            if (layer.IsBehind != isBehind || frame < layer.From || frame >= layer.To) continue;
            float u = (frame - layer.From) / (layer.To - layer.From);
            float alpha = layer.Fades ? colour.a * MathF.Min(1, 2 * (1 - u)) : colour.a;
            Matrix3x2 at = Matrix3x2.CreateTranslation(layer.X.At(u), layer.Y.At(u) - layer.Fall * u * u) * place;
            Draw(baked, layer, u, at, alpha, seed);
        }
    }

    private void Draw(BakedLayer baked, EffectLayer layer, float u, in Matrix3x2 at, float alpha, int seed)
    {
        Tint colour = baked.Colour * Tint.Opacity(alpha), line = ink * Tint.Opacity(alpha);
        if (layer.IsLight) colour = colour.Added;
        float radius = layer.Radius.At(u), turn = layer.Turn.At(u);
        Matrix3x2 flat = Matrix3x2.CreateScale(1, layer.Flat.At(u)) * at;
        switch (layer.Kind)
        {
            case "star":
                // Hits follow each other closely; rotating them makes each look different.
                Matrix3x2 turned = Matrix3x2.CreateRotation(Radians(turn + seed % 9 * 40)) * flat;
                if (layer.HasInk) batch.Draw(shapes.Star(layer.Count, layer.Inner, Line / radius), Matrix3x2.CreateScale(radius) * turned, line);
                batch.Draw(shapes.Star(layer.Count, layer.Inner), Matrix3x2.CreateScale(radius) * turned, colour);
                break;
            case "disc":
                if (layer.HasInk) batch.Draw(shapes.Disc, Matrix3x2.CreateScale(radius + Line) * flat, line);
                batch.Draw(shapes.Disc, Matrix3x2.CreateScale(radius) * flat, colour);
                break;
            case "glow": batch.Draw(shapes.Glow, Matrix3x2.CreateScale(radius) * flat, (colour * Tint.Opacity(GlowStrength * (1 - u * u))).Added); break;
            case "ring": DrawRing(layer, radius, layer.Width.At(u), flat, colour, line); break;
            case "fan": DrawFan(layer, radius, layer.Width.At(u), Matrix3x2.CreateRotation(Radians(turn)) * flat, colour); break;
            case "arc": DrawArc(layer, u, radius, at, colour); break;
            case "text": letters.Draw(batch, layer.What, Upright(at), layer.Size.At(u), Unmultiplied(colour), .5f, layer.Size.At(u) * .1f); break;
            case "fig":
                string[] clip = layer.Clip.Split(',');
                DrawFigure?.Invoke(layer.What, clip[0], Forms.Blend(DataFile.Number(clip[1]), DataFile.Number(clip[2]), u),
                    Matrix3x2.CreateScale(layer.Size.At(u)) * at);
                break;
            default:
                if (layer.HasInk) for (int i = 0; i < layer.Count; i++) DrawPiece(baked, layer, u, i, at, line, isInk: true);
                for (int i = 0; i < layer.Count; i++) DrawPiece(baked, layer, u, i, at, colour, isInk: false);
                break;
        }
    }

    private static float Radians(float degrees) => degrees * MathF.PI / 180;

    private static Rgba Unmultiplied(in Tint tint)
    {
        var c = tint.Colour;
        float a = MathF.Max(c.A, 1);
        return new(c.R / a, c.G / a, c.B / a, c.A / 255f);
    }

    /// <summary>Words are never mirrored.</summary>
    private static Matrix3x2 Upright(Matrix3x2 place)
    {
        if (place.M11 < 0) (place.M11, place.M12) = (-place.M11, -place.M12);
        return Matrix3x2.CreateScale(1, -1) * place;
    }

    /// <summary>A deterministic scatter instead of random numbers, so that an effect looks the same wherever it is seen.</summary>
    private static float Scatter(int i, int kind)
    {
        float v = .618034f * i + .37f * kind;
        return v - MathF.Floor(v);
    }

    private void DrawPiece(BakedLayer baked, EffectLayer layer, float u, int i, in Matrix3x2 at, in Tint tint, bool isInk)
    {
        float distance = layer.Distance.At(u), size = 1, direction = layer.Middle, turn = layer.Turn.At(u);
        if (layer.Count > 1 || layer.HasDirection)
        {
            direction += -layer.Half + (i + .5f + .5f * (Scatter(i, 1) - .5f)) * 2 * layer.Half / layer.Count;
            distance *= .8f + .4f * Scatter(i, 2);
            size = .75f + .5f * Scatter(i, 3);
            turn = (i % 2 == 0 ? turn : -turn) + 40 * i;
        }
        Vector2 away = new(Forms.Cos(direction) * distance, Forms.Sin(direction) * distance * layer.Flat.At(u));
        Matrix3x2 place = Matrix3x2.CreateTranslation(away) * at;
        float more = isInk ? Line : 0;
        switch (layer.Kind)
        {
            case "puff":
                float ballRadius = layer.Radius.At(u) * size;
                Matrix3x2 ball = Matrix3x2.CreateScale(ballRadius + MathF.Min(more, ballRadius * ThickestLine)) * place;
                batch.Draw(shapes.Disc, ball, tint);
                if (!isInk) batch.Draw(shapes.Shade, ball, tint.AlphaOnly);
                break;
            case "ray":
                float length = layer.Length.At(u) * size, width = layer.Width.At(u) * size;
                batch.Draw(shapes.Splinter, Matrix3x2.CreateScale(length + more * 4, width + more * 2.6f) * Matrix3x2.CreateTranslation(-more * 2, 0)
                    * Matrix3x2.CreateRotation(Radians(direction)) * place, tint);
                break;
            case "bolt": DrawBolt(layer, u, i, size, Matrix3x2.CreateRotation(Radians(direction)) * place, tint, more); break;
            case "pic":
                float turned = layer.PointsOut ? direction - 90 : layer.Count == 1 ? layer.Turn.At(u) : turn;
                float across = layer.Size.At(u) * size;
                batch.Draw(Part.PageAt(baked.Pictures, u * (layer.To - layer.From) + 4 * i),
                    Matrix3x2.CreateScale(across, across * (layer.Count == 1 ? layer.Flat.At(u) : 1))
                    * Matrix3x2.CreateRotation(Radians(turned)) * place, tint);
                break;
        }
    }

    /// <summary>Rays of light all round that fade outward. No two are alike.</summary>
    private void DrawFan(EffectLayer layer, float radius, float width, in Matrix3x2 place, in Tint colour)
    {
        for (int i = 0; i < layer.Count; i++)
        {
            float length = radius * (.75f + .25f * Scatter(i, 3)), direction = (i + .4f * Scatter(i, 1)) * 360 / layer.Count;
            batch.Draw(shapes.Beam, Matrix3x2.CreateScale(length, length * width * (.6f + .4f * Scatter(i, 2))) * Matrix3x2.CreateRotation(Radians(direction))
                * place, colour);
        }
    }

    private void DrawRing(EffectLayer layer, float radius, float width, in Matrix3x2 place, in Tint colour, in Tint line)
    {
        float pixels = new Vector2(place.M11, place.M12).Length();
        int parts = radius * pixels > LargeRing ? RingParts : RingParts / 2;
        for (int i = 0; i <= parts; i++)
            points[i] = Vector2.Transform(new(radius * Forms.Cos(i * 360f / parts), radius * Forms.Sin(i * 360f / parts)), place);
        if (layer.HasInk) Band(parts + 1, (width / 2 + Line) * pixels, line);
        Band(parts + 1, width / 2 * pixels, colour);
    }

    private void Band(int count, float halfWidth, in Tint tint)
    {
        Array.Fill(widths, halfWidth, 0, count);
        shapes.Ribbon(batch, points.AsSpan(0, count), widths.AsSpan(0, count), tint);
    }

    /// <summary>A crescent that sweeps from one angle to another.</summary>
    private void DrawArc(EffectLayer layer, float u, float radius, in Matrix3x2 place, in Tint colour)
    {
        float head = MathF.Min(1, 1.8f * u), tail = MathF.Max(0, 1.8f * u - .8f), pixels = new Vector2(place.M11, place.M12).Length();
        for (int i = 0; i <= ArcParts; i++)
        {
            float v = i / (float)ArcParts, angle = Forms.Blend(layer.Arc[0], layer.Arc[1], Forms.Blend(tail, head, v));
            points[i] = Vector2.Transform(new(radius * Forms.Cos(angle), radius * Forms.Sin(angle)), place);
            widths[i] = layer.Width.At(u) / 2 * Forms.Sin(180 * MathF.Pow(v, 1.6f)) * pixels;
        }
        shapes.Ribbon(batch, points.AsSpan(0, ArcParts + 1), widths.AsSpan(0, ArcParts + 1), colour);
    }

    private void DrawBolt(EffectLayer layer, float u, int i, float size, in Matrix3x2 place, in Tint tint, float more)
    {
        const int parts = 4;
        float length = layer.Length.At(u) * size, frame = layer.From + u * (layer.To - layer.From);
        for (int k = 0; k <= parts; k++)
        {
            float side = k == parts ? 0 : (Scatter(7 * i + 5 * (int)(frame / 3) + k, 4) - .5f) * .55f * length;
            points[k] = Vector2.Transform(new(length * k / parts, side), place);
        }
        Band(parts + 1, (layer.Width.At(u) / 2 + more) * new Vector2(place.M11, place.M12).Length(), tint);
    }
}
