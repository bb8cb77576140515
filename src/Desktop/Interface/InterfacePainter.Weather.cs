using System.Numerics;
using Strovia.Desktop.Drawing;
using Strovia.Engine;
using Strovia.Game.ui;

namespace Strovia.Desktop.Interface;

/// <summary>
/// Particles that fall over a whole screen: confetti for winners, rain for the others. None is stored: their places are computed from the time.
/// </summary>
internal sealed partial class InterfacePainter
{
    private const int Scraps = 130, Drops = 130;
    private static readonly Rgba rain = Rgba.Hex("#CDEBFF");
    private static readonly Rgba[] papers = [Tones.Yellow, Tones.Red, Tones.Cyan, Tones.Green, Rgba.White, Rgba.Hex("#C77BFF")];

    private void DrawConfetti(float w, float h, in Matrix3x2 box, float alpha)
    {
        var dice = new PatternDice(3);
        double time = World.RealSeconds;
        for (int i = 0; i < Scraps; i++)
        {
            float width = dice.Between(7, 15), height = width * dice.Between(.3f, .6f), speed = dice.Between(34, 70), sway = dice.Between(8, 26);
            float x = dice.Between(0, w) + sway * (float)Math.Sin(time * speed * .03f + i), y = (float)((dice.Between(0, h) + time * speed) % h);
            float turn = (float)((dice.Between(0, 6.3f) + time * dice.Between(-2, 2)) % Math.Tau);
            float flat = .35f + .65f * (float)Math.Abs(Math.Cos(time * speed * .05f + i));
            Matrix3x2 scrap = Matrix3x2.CreateTranslation(-.5f, -.5f) * Matrix3x2.CreateScale(width, height * flat) * Matrix3x2.CreateRotation(turn);
            scrap.Translation += new Vector2(x, y);
            batch.Draw(pictures.White, scrap * box, Tint.Of(papers[i % papers.Length].WithAlpha(alpha * Fade(y, h))));
        }
    }

    private void DrawRain(float w, float h, in Matrix3x2 box, float alpha)
    {
        const float Lean = .2f, Thick = 2.5f;
        var dice = new PatternDice(5);
        double time = World.RealSeconds;
        for (int i = 0; i < Drops; i++)
        {
            float length = dice.Between(16, 40), speed = 380 + length * 12, y = (float)((dice.Between(0, h) + time * speed) % h);
            float x = dice.Between(0, w + h * Lean) - y * Lean, light = dice.Between(.25f, .6f);
            Matrix3x2 drop = new(Thick, 0, -length * Lean, length, x, y);
            batch.Draw(pictures.White, drop * box, Tint.Of(rain.WithAlpha(light * alpha * Fade(y, h))));
        }
    }

    /// <summary>Particles fade out before they reach the lower edge.</summary>
    private static float Fade(float y, float height) => MathF.Min(1, (height - y) / 60);
}
