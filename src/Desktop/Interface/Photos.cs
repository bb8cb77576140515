using Strovia.Desktop.Drawing;
using Strovia.Engine;

namespace Strovia.Desktop.Interface;

/// <summary>Pictures from image files. Only the latest of each file is kept, under a new name each time, because files change.</summary>
internal static class Photos
{
    private const string Sheet = "photos";
    private static readonly Dictionary<string, (string Name, SKImage Picture)> files = [];
    private static int count;

    /// <summary>Null when the file holds no picture.</summary>
    public static Sprite? Read(string file)
    {
        if (SKImage.FromEncodedData(file) is not { } encoded) return null;
        SKImage? picture = encoded.ToRasterImage(true);
        encoded.Dispose();
        if (picture == null) return null;
        if (files.Remove(file, out var old)) old.Picture.Dispose();
        string name = $"{++count}";
        files[file] = (name, picture);
        return new(Sheet, name);
    }

    /// <summary>Fills the box and crops what is too wide or too high. False when the sprite is no photo.</summary>
    public static bool Draw(Pen pen, Sprite sprite, float width, float height)
    {
        if (sprite.Sheet != Sheet) return false;
        foreach (var (name, picture) in files.Values)
        {
            if (name != sprite.Name) continue;
            float scale = MathF.Max(width / picture.Width, height / picture.Height);
            SKRect part = SKRect.Create((picture.Width - width / scale) / 2, (picture.Height - height / scale) / 2, width / scale, height / scale);
            pen.Canvas.DrawImage(picture, part, new SKRect(0, 0, width, height), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        }
        return true;
    }
}
