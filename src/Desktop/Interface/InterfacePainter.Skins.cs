using System.Numerics;
using Strovia.Desktop.Drawing;
using Strovia.Engine;
using Strovia.Game.ui;

namespace Strovia.Desktop.Interface;

/// <summary>Controls that are more than one picture: meters, sliders, the curtain.</summary>
internal sealed partial class InterfacePainter
{
    private static readonly Rgba veilGlow = Rgba.Hex("#7A5BFF");

    private void DrawSkin(Skin skin, Rect rect, ControlState state, in Matrix3x2 box, float alpha)
    {
        float w = rect.Extent.x, h = rect.Extent.y;
        bool isFocused = state.HasFlag(ControlState.Focused) && !state.HasFlag(ControlState.Pressed);
        if (isFocused && skin.Kind is SkinKind.Button or SkinKind.Card)
            batch.Draw(pictures.Glow, new Matrix3x2(w * 1.44f, 0, 0, h * 2.2f, w / 2, h / 2) * box,
                Tint.Of(Tones.Yellow.WithAlpha(.35f * alpha)).Added);
        float ringX = skin.Kind == SkinKind.Slider ? GripPlace(skin, w) : 0;
        if (isFocused) Ring.Lay(skin.node, RingAround(skin, w, h), Matrix3x2.CreateTranslation(ringX, 0) * box);
        switch (skin.Kind)
        {
            case SkinKind.None: break;
            case SkinKind.Veil:
                batch.Draw(pictures.White, Matrix3x2.CreateScale(w, h) * box,
                    Tint.Of(skin.Color with { a = skin.Color.a * skin.Value * alpha }));
                if (skin.Color.a > .5f)
                    batch.Draw(pictures.Glow, new Matrix3x2(1240, 0, 0, 1240, w / 2, h / 2) * box,
                        Tint.Of(veilGlow with { a = .45f * skin.Value * alpha }).Added);
                break;
            case SkinKind.Shade:
                batch.Draw(pictures.Of(new ControlLook(SkinKind.Shade, 8, MathF.Round(h), skin.Color)), Matrix3x2.CreateScale(w / 8, 1) * box,
                    Tint.Opacity(alpha));
                break;
            case SkinKind.Confetti: DrawConfetti(w, h, box, alpha); break;
            case SkinKind.Rain: DrawRain(w, h, box, alpha); break;
            case SkinKind.Curtain: DrawCurtain(skin, w, h, box); break;
            case SkinKind.Meter: DrawMeter(skin, w, h, box, alpha); break;
            case SkinKind.Slider: DrawSlider(skin, w, h, box, alpha); break;
            case SkinKind.Disc: DrawDisc(skin, rect, box, alpha); break;
            case SkinKind.ScrollBar: DrawScrollBar(skin, w, h, box, alpha); break;
            case SkinKind.Band:
                float turn = Askew.TurnOf(box);
                batch.Draw(pictures.Of(ControlLook.Of(skin, rect, state) with { Turn = turn }), Askew.Without(turn, box), Tint.Opacity(alpha));
                break;
            case SkinKind.Spinner:
                Matrix3x2 turned = Matrix3x2.CreateRotation((float)(World.RealSeconds % 3 / 3 * Math.Tau), new(w / 2, h / 2));
                batch.Draw(pictures.Of(ControlLook.Of(skin, rect, state)), turned * box, Tint.Opacity(alpha));
                break;
            default:
                if (w <= 0 || h <= 0) return;
                Matrix3x2 place = skin.Mirrored ? new Matrix3x2(-1, 0, 0, 1, w, 0) * box : box;
                batch.Draw(pictures.Of(ControlLook.Of(skin, rect, state)), place, Tint.Opacity(alpha));
                if (skin.Kind == SkinKind.Button && state.HasFlag(ControlState.Chosen)) DrawTick(w - 8, 4, h * .22f + 2, box, alpha);
                break;
        }
    }

    private static ControlLook RingAround(Skin skin, float w, float h)
    {
        (float width, float height, float slant) = skin.Kind switch
        {
            SkinKind.Button => (w, h + ControlArt.Lip(h), Skin.CommonSlant),
            SkinKind.Slider => (GripWidth, h + 5, Skin.CommonSlant),
            SkinKind.Field => (w, h, .06f),
            _ => (w, h, skin.Slant),
        };
        float line = skin.Kind == SkinKind.None ? BareRing : 0;      // nothing hides its inner half
        return new(SkinKind.Ring, MathF.Round(width), MathF.Round(height), Rgba.White, Slant: slant, Radius: skin.Radius, Line: line);
    }

    private const float GripWidth = 40, BareRing = 8;
    private static float GripPlace(Skin skin, float w) => w * (skin.Get<Slider>()?.Share ?? skin.Value) - GripWidth / 2;

    private void DrawTick(float x, float y, float radius, in Matrix3x2 box, float alpha)
    {
        float side = radius * 2;
        Picture tick = pictures.Of(new ControlLook(SkinKind.Mark, MathF.Round(side), MathF.Round(side), Tones.Green, Part: "check"));
        batch.Draw(tick, Matrix3x2.CreateTranslation(x - radius, y - radius) * box, Tint.Opacity(alpha));
    }

    /// <summary>A bar that isn't empty has at least this width, so that it never looks empty.</summary>
    private const float LeastFilled = 6;

    /// <summary>A slanted bar; what was just lost stays white for a moment. A mirrored one fills from the right.</summary>
    private void DrawMeter(Skin skin, float w, float h, in Matrix3x2 box, float alpha)
    {
        Matrix3x2 place = skin.Mirrored ? new Matrix3x2(-1, 0, 0, 1, w, 0) * box : box;
        ControlLook look = new(SkinKind.Meter, MathF.Round(w), MathF.Round(h), skin.Empty, Part: ControlArt.Empty, Line: skin.Line);
        Tint tint = Tint.Opacity(alpha);
        batch.Draw(pictures.Of(look), place, tint);
        float value = Math.Clamp(skin.Value, 0, 1), before = Math.Clamp(skin.Before, 0, 1);
        if (before > value) DrawPart(pictures.White, value, before, w, h, place, tint);
        Picture fill = pictures.Of(look with { Width = 8, Colour = skin.Color, Part = ControlArt.Fill });
        if (value > 0) DrawPart(fill, 0, MathF.Max(value, LeastFilled / w), w, h, place, tint);
        batch.Draw(pictures.Of(look with { Colour = default, Part = ControlArt.Edge }), place, tint);
    }

    private void DrawPart(Picture picture, float from, float to, float w, float h, in Matrix3x2 place, in Tint tint)
    {
        float lean = h * Forms.Slant, length = w - lean, beyond = -picture.Area.Top;
        float slide = beyond * Forms.Slant, x1 = length * from, x2 = length * to;
        batch.Draw(picture,
            Vector2.Transform(new(x1 + lean + slide, -beyond), place), Vector2.Transform(new(x2 + lean + slide, -beyond), place),
            Vector2.Transform(new(x2 - slide, h + beyond), place), Vector2.Transform(new(x1 - slide, h + beyond), place), tint);
    }

    private void DrawSlider(Skin skin, float w, float h, in Matrix3x2 box, float alpha)
    {
        const float BarHeight = 20;
        float value = skin.Get<Slider>()?.Share ?? skin.Value, top = (h - BarHeight) / 2;
        skinOfSlider.Color = skin.Color;
        skinOfSlider.Value = value;
        DrawMeter(skinOfSlider, w, BarHeight, Matrix3x2.CreateTranslation(0, top) * box, alpha);
        Picture grip = pictures.Of(new ControlLook(SkinKind.Slider, GripWidth, 44, Tones.Yellow));
        batch.Draw(grip, Matrix3x2.CreateTranslation(GripPlace(skin, w), (h - 44) / 2) * box, Tint.Opacity(alpha));
    }

    private readonly Skin skinOfSlider = new() { Kind = SkinKind.Meter, Line = 4 };

    private void DrawDisc(Skin skin, Rect rect, in Matrix3x2 box, float alpha)
    {
        float value = Math.Clamp(skin.Value, 0, 1);
        bool isFull = value >= 1;
        float side = rect.Extent.x;
        ControlLook look = new(SkinKind.Disc, MathF.Round(side), MathF.Round(side), Tones.Panel, isFull ? ControlState.Chosen : 0, ControlArt.Empty);
        Tint tint = Tint.Opacity(alpha);
        Matrix3x2 around = new(side * 1.9f, 0, 0, side * 1.9f, side / 2, side / 2);
        if (isFull) batch.Draw(pictures.Glow, around * box, Tint.Of(Tones.Yellow.WithAlpha(.8f * alpha)).Added);
        batch.Draw(pictures.Of(look), box, tint);
        if (value <= 0) return;
        Picture full = pictures.Of(look with { Colour = isFull ? Tones.Yellow : skin.Color, State = 0, Part = ControlArt.Fill });
        float beyond = -full.Area.Top / full.Area.Height, level = beyond + (1 - value) * (1 - 2 * beyond);
        DrawBelow(full, level, box, tint);
    }

    /// <summary>Only the part of a picture below a share of its height.</summary>
    private void DrawBelow(Picture picture, float from, in Matrix3x2 place, in Tint tint)
    {
        SKRect area = picture.Area;
        float top = area.Top + area.Height * from;
        batch.DrawBand(picture, from, 1, Vector2.Transform(new(area.Left, top), place), Vector2.Transform(new(area.Right, top), place),
            Vector2.Transform(new(area.Right, area.Bottom), place), Vector2.Transform(new(area.Left, area.Bottom), place), tint);
    }

    private void DrawScrollBar(Skin skin, float w, float h, in Matrix3x2 box, float alpha)
    {
        if (skin.node.InParents<ScrollView>() is not { Hidden: > 1 } view) return;
        ControlLook track = new(SkinKind.ScrollBar, MathF.Round(w), MathF.Round(h), Tones.Panel);
        float thumb = MathF.Round(MathF.Max(w * 2, h * view.Seen));
        batch.Draw(pictures.Of(track), box, Tint.Opacity(alpha));
        batch.Draw(pictures.Of(track with { Height = thumb, Colour = skin.Color }),
            Matrix3x2.CreateTranslation(0, (h - thumb) * view.Position) * box, Tint.Opacity(alpha));
    }

    /// <summary>Nine slanted stripes close from left to right until two fifths of the time, and open again from the half on.</summary>
    private void DrawCurtain(Skin skin, float w, float h, in Matrix3x2 box)
    {
        const int Stripes = 9;
        const float Closed = .4f, Opens = .5f, Spread = .5f;
        float time = skin.Get<Animator>()?.Time ?? 0;
        float lean = h * Forms.Slant, width = (w + lean) / Stripes;
        Tint ink = Tint.Of(skin.Color);
        for (int i = 0; i < Stripes; i++)
        {
            float late = i / (float)Stripes * Spread;
            float closing = Math.Clamp((time / Closed - late) / (1 - Spread), 0, 1);
            float opening = Math.Clamp(((time - Opens) / (1 - Opens) - late) / (1 - Spread), 0, 1);
            float from = (i + opening) * width - lean, to = (i + closing) * width - lean + (closing >= 1 ? 1 : 0);
            if (to <= from || opening >= 1) continue;
            batch.Draw(pictures.White,
                Vector2.Transform(new(from + lean, 0), box), Vector2.Transform(new(to + lean, 0), box),
                Vector2.Transform(new(to, h), box), Vector2.Transform(new(from, h), box), ink);
        }
    }
}
