using System.Numerics;
using Strovia.Desktop.Drawing;
using Strovia.Desktop.Effects;

namespace Strovia.Desktop.Fighters;

/// <summary>The shock wave of a hit box that no limb fills (rig.md, chapter 11). Its edge is torn, and it carries dust and splinters along.</summary>
internal sealed class ShockPainter(QuadBatch batch, Primitives shapes)
{
    private const int Parts = 80, Tongue = 4;

    /// <summary>Game frames. The wave has its full size when the hit box opens: a hit stops the fight there (hitstop).</summary>
    private const float Growing = 3, Gone = 11;

    private static readonly Tint ink = Tint.Of(Colours.Ink), dust = Tint.Of(new SKColor(0xFF, 0xF6, 0xE0));

    private readonly Vector2[] outer = new Vector2[Parts + 1], inner = new Vector2[Parts + 1];

    /// <param name="frame">Game frames since the hit box opened.</param>
    /// <param name="splash">What this fighter's blows throw about, such as leaves, if anything.</param>
    /// <param name="place">Turns local units, y upward from the feet, into window pixels.</param>
    /// <param name="floor">How high the floor is, in these units.</param>
    public void Draw(Burst burst, float frame, SKColor colour, Picture? splash, in Matrix3x2 place, float floor, in Tint tint)
    {
        if (frame <= -Growing || frame >= Gone) return;
        float share = MathF.Min(1, 1 + frame / Growing), age = MathF.Max(0, frame) / Gone, left = 1 - age;
        Matrix3x2 whole = Matrix3x2.CreateScale(burst.Size.X / 2, burst.Size.Y / 2) * Matrix3x2.CreateTranslation(burst.Middle) * place;
        batch.Draw(shapes.Glow, Matrix3x2.CreateScale(share * 1.1f) * whole, Tint.Of(colour.Opacity(.6f * left)) * tint);
        Tint edge = Tint.Of(colour.Opacity(.92f * MathF.Min(1, left * 2))) * tint;
        DrawTorn(share * (1 + .06f * age), .34f * left, frame * 2, whole, edge);
        DrawTorn(share * (.95f + .08f * age), .13f * left, frame * 2 + 5, whole, Tint.Opacity(.95f * left) * tint);
        DrawFlying(burst, share + .35f * age, left, splash, place, edge);
        if (burst.Middle.Y - burst.Size.Y / 2 < floor + 1) DrawDust(burst, share + .25f * age, left, floor, place, Tint.Opacity(MathF.Min(1, left * 2)) * tint);
    }

    /// <summary>A pseudo-random number from 0 to 1, always the same for the same part.</summary>
    private static float Chance(int i, int kind)
    {
        float v = MathF.Sin(i * 12.9898f + kind * 78.233f) * 437.585f;
        return v - MathF.Floor(v);
    }

    /// <summary>A ring of tongues that lean to one side; as it gets thinner, it falls apart.</summary>
    private void DrawTorn(float radius, float thickness, float turn, in Matrix3x2 place, in Tint tint)
    {
        for (int i = 0; i <= Parts; i++)
        {
            int part = i % Parts, tongue = part / Tongue;
            float angle = turn + i * 360f / Parts, up = part % Tongue / (Tongue - 1f);
            float far = radius * (1 - thickness * .3f + thickness * (.4f + .8f * Chance(tongue, 1)) * up * up);
            float near = MathF.Min(far, radius * (1 - thickness * (.5f + .8f * Chance(tongue, 2) * (1 - up))));
            Vector2 way = new(Forms.Cos(angle), Forms.Sin(angle));
            (outer[i], inner[i]) = (Vector2.Transform(way * far, place), Vector2.Transform(way * near, place));
        }
        for (int i = 0; i < Parts; i++) batch.Draw(shapes.Stripe, outer[i], outer[i + 1], inner[i + 1], inner[i], tint);
    }

    /// <summary>Splinters that fly ahead of the wave, and between them the fighter's own drops, leaves or sparks.</summary>
    private void DrawFlying(Burst burst, float away, float left, Picture? splash, in Matrix3x2 place, in Tint tint)
    {
        const int count = 14;
        for (int i = 0; i < count; i++)
        {
            float angle = (i + .6f * Chance(i, 4)) * 360 / count, far = away * (1.02f + .16f * Chance(i, 5));
            Vector2 at = burst.Middle + new Vector2(Forms.Cos(angle) * burst.Size.X, Forms.Sin(angle) * burst.Size.Y) * (far / 2);
            if (at.Y < 0) continue;
            Matrix3x2 there = Matrix3x2.CreateRotation(angle * MathF.PI / 180) * Matrix3x2.CreateTranslation(at) * place;
            if (splash != null && i % 2 == 0) batch.Draw(splash, Matrix3x2.CreateScale(1.5f * MathF.Min(1, left * 2)) * there, tint.AlphaOnly);
            else batch.Draw(shapes.Splinter, Matrix3x2.CreateScale(.7f * left + .1f, .16f * left) * there, tint);
        }
    }

    /// <summary>Dust rolls along the floor to both sides: first the ink of all balls, then the balls, so that they merge into clouds.</summary>
    private void DrawDust(Burst burst, float away, float left, float floor, in Matrix3x2 place, in Tint tint)
    {
        const int count = 10;
        const float line = .045f;
        for (int i = 0; i < count * 2; i++)
        {
            int ball = i % count;
            float side = ball % 2 == 0 ? 1 : -1, far = away * (1 - .07f * (ball / 2)), radius = (.2f + .26f * Chance(ball, 6)) * MathF.Sqrt(left);
            Matrix3x2 there = Matrix3x2.CreateTranslation(burst.Middle.X + side * burst.Size.X / 2 * far, floor + radius * .7f) * place;
            if (i < count) batch.Draw(shapes.Disc, Matrix3x2.CreateScale(radius + line) * there, ink * tint);
            else
            {
                batch.Draw(shapes.Disc, Matrix3x2.CreateScale(radius) * there, dust * tint);
                batch.Draw(shapes.Shade, Matrix3x2.CreateScale(radius) * there, tint);
            }
        }
    }
}
