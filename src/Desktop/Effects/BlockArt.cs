using Strovia.Desktop.Drawing;
using Strovia.Desktop.Fighters;

namespace Strovia.Desktop.Effects;

/// <summary>Colours of a picture: digits are those of its owner, a to c those that its caller or the picture itself names.</summary>
internal sealed record EffectPalette(Fighter Owner, string[] ColourCodes)
{
    public string ResolveCode(string code, string defaults = "")
    {
        if (code[0] is < 'a' or > 'c') return code;
        string[] defaultCodes = Part.SplitColourCodes(defaults), codes = ColourCodes.Length > 0 ? ColourCodes : defaultCodes;
        int i = code[0] - 'a';
        string resolved = i < codes.Length ? codes[i] : i < defaultCodes.Length ? defaultCodes[i] : codes.Length > 0 ? codes[0] : "w";
        return resolved + code[1..];
    }

    /// <summary>A code such as a-@30: the shadow tone, 30 % opaque.</summary>
    public SKColor GetColour(string code, string defaults = "")
    {
        string[] parts = ResolveCode(code, defaults).Split('@');
        SKColor colour = Owner.GetColour(parts[0]);
        return parts.Length > 1 ? colour.WithOpacity(DataFile.ParseNumber(parts[^1]) / 100) : colour;
    }
}

/// <summary>Builds the picture of a block with all blocks and shapes that it uses.</summary>
internal static class BlockArt
{
    /// <param name="part">A token like "flame:vpw*1.05".</param>
    public static Piece BuildPiece(Part part, EffectPalette palette)
    {
        var piece = new Piece { Joint = Joint.Floor, Layer = 0 };
        AddBodies(piece.Bodies, part, static (x, y) => new(x, y), palette);
        return piece;
    }

    private static void AddBodies(List<Body> bodies, Part part, Func<float, float, SKPoint> outerTransform, EffectPalette outerPalette)
    {
        var transform = part.GetTransform(outerTransform);
        EffectPalette palette = outerPalette with { ColourCodes = [.. part.ColourCodes.Select(code => outerPalette.ResolveCode(code))] };
        if (EffectBlock.Find(part.ShapeName) is not { } block)
        {
            Shape shape = Shape.Of(part);
            foreach (ShapeLine stroke in shape.Lines) AddBodies(bodies, stroke, transform, palette, shape.DefaultColourCodes);
            return;
        }
        string defaults = block.GetText("def");
        foreach (BlockLine line in block.Lines)
            if (line.Stroke != null) AddBodies(bodies, line.Stroke, transform, palette, defaults);
            else AddBodies(bodies, line.UsedPart!, transform, palette.ColourCodes.Length > 0 ? palette
                : palette with { ColourCodes = Part.SplitColourCodes(defaults) });
    }

    private static void AddBodies(List<Body> bodies, ShapeLine stroke, Func<float, float, SKPoint> transform, EffectPalette palette, string defaults)
    {
        SKPath path = stroke.Outline.CreatePath(transform);
        SKColor colour = palette.GetColour(stroke.Colour, defaults);
        if (stroke.Kind is 'b' or 'B' or 'I')
        {
            bodies.Add(new Body { Path = path, Colour = colour, IsShaded = stroke.Kind == 'b', HasOutline = stroke.Kind != 'I' });
            return;
        }
        Body? lastBody = bodies.FindLast(body => body.HasOutline || body.Path.IsEmpty);
        if (lastBody == null) bodies.Add(lastBody = Body.CreateForMarks());
        float width = stroke.Kind == 's' ? stroke.Width * SKPoint.Distance(transform(1, 0), transform(0, 0)) : stroke.Width;
        lastBody.Marks.Add(new(stroke.Kind, path, colour, width));
    }
}
