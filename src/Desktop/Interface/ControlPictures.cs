using Strovia.Desktop.Drawing;
using Strovia.Engine;

namespace Strovia.Desktop.Interface;

/// <summary>Keeps a picture of every control that was shown, for one size of the window.</summary>
internal sealed class ControlPictures : IDisposable
{
    private readonly record struct SpriteKey(Sprite Sprite, float Width, float Height, Rgba Colour);

    private readonly Dictionary<ControlLook, Picture> controls = [];
    private readonly Dictionary<SpriteKey, Picture> sprites = [];
    private Atlas atlas = new(2048, hasMipmaps: false);
    private float scale;

    /// <summary>Pixels for each canvas unit. Another scale begins anew.</summary>
    public float Scale
    {
        get => scale;
        set
        {
            if (value == scale) return;
            scale = value;
            Clear();
        }
    }

    public Picture Of(in ControlLook look) => controls.TryGetValue(look, out Picture? picture) ? picture : Bake(look);

    private Picture Bake(ControlLook look)
    {
        float beyond = ControlArt.Beyond(look);
        return controls[look] = atlas.Bake(new(-beyond, -beyond, look.Width + beyond, look.Height + beyond), scale, pen => new ControlArt(pen).Draw(look));
    }

    public Picture Of(Sprite sprite, float width, float height, Rgba colour)
    {
        SpriteKey key = new(sprite, MathF.Round(width), MathF.Round(height), colour);
        return sprites.TryGetValue(key, out Picture? picture) ? picture : Bake(key);
    }

    private Picture Bake(SpriteKey key)
    {
        (Sprite sprite, float width, float height, Rgba colour) = key;
        float beyond = width * .25f;                             // outlines of icons reach over their box
        return sprites[key] = atlas.Bake(new(-beyond, -beyond, width + beyond, height + beyond), scale,
            pen => SpriteArt.Draw(pen, sprite, width, height, new((byte)(colour.r * 255), (byte)(colour.g * 255), (byte)(colour.b * 255))));
    }

    public void Clear()
    {
        controls.Clear();
        sprites.Clear();
        atlas.Dispose();
        atlas = new(2048, hasMipmaps: false);
    }

    public void Dispose() => atlas.Dispose();
}
