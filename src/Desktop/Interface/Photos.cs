using Strovia.Desktop.Drawing;
using Strovia.Engine;

namespace Strovia.Desktop.Interface;

/// <summary>Pictures from image files. Only the latest of each file is kept, under a new name each time, because files change.</summary>
internal static class Photos
{
    private const string SheetName = "photos";
    private static readonly Dictionary<string, (string Name, SKImage Picture)> photosByFile = [];
    private static int lastNumber;

    /// <summary>Null when the file holds no picture.</summary>
    public static Sprite? LoadSprite(string file)
    {
        if (SKImage.FromEncodedData(file) is not { } encodedImage) return null;
        SKImage? picture = encodedImage.ToRasterImage(true);
        encodedImage.Dispose();
        if (picture == null) return null;
        if (photosByFile.Remove(file, out var oldPhoto)) oldPhoto.Picture.Dispose();
        string name = $"{++lastNumber}";
        photosByFile[file] = (name, picture);
        return new(SheetName, name);
    }

    /// <summary>Fills the box and crops what is too wide or too high. False when the sprite is no photo.</summary>
    public static bool TryDraw(Pen pen, Sprite sprite, float width, float height)
    {
        if (sprite.Sheet != SheetName) return false;
        foreach (var (name, picture) in photosByFile.Values)
        {
            if (name != sprite.Name) continue;
            float scale = MathF.Max(width / picture.Width, height / picture.Height);
            SKRect sourceArea = SKRect.Create((picture.Width - width / scale) / 2, (picture.Height - height / scale) / 2, width / scale, height / scale);
            pen.Canvas.DrawImage(picture, sourceArea, new SKRect(0, 0, width, height), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        }
        return true;
    }
}
