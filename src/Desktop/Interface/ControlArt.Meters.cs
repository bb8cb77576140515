using Strovia.Desktop.Drawing;

namespace Strovia.Desktop.Interface;

/// <summary>Meters come in parts: what is empty, what fills it, and the line around both.</summary>
internal sealed partial class ControlArt
{
    public const string EmptyPart = "empty", FillPart = "fill", EdgePart = "edge";

    private void DrawMeterPart(in ControlLook look, SKColor colour)
    {
        float w = look.Width, h = look.Height;
        if (look.Variant == FillPart)
        {
            pen.FillBox(-20, 0, w + 40, h, colour);
            pen.FillBox(-20, 0, w + 40, h * .36f, colour.Lighten(.42f));
            pen.FillBox(-20, h * .76f, w + 40, h * .24f, colour.ToShadow());
            return;
        }
        SKPath bar = Shapes.SlantedBox(0, 0, w, h, h * .22f);
        if (look.Variant == EmptyPart)
        {
            pen.FillOutlined(bar, colour, look.OutlineWidth);
            pen.DrawClipped(bar, () => pen.FillBox(0, h * .7f, w, h * .3f, Colours.Ink.WithOpacity(.3f)));
            return;
        }
        pen.Canvas.ClipPath(bar, SKClipOperation.Difference, antialias: true);
        pen.DrawLine(bar, Colours.Ink, look.OutlineWidth * 2);
    }

    private void DrawCellMeter(in ControlLook look, SKColor colour)
    {
        float h = look.Height, cellWidth = look.Width / look.MaxCellCount;
        pen.FillOutlined(Shapes.SlantedBox(0, 0, cellWidth * look.CellCount + h * Shapes.Slant, h, 5), Colours.Ink, 4);
        for (int i = 0; i < look.CellCount; i++)
        {
            bool isFilled = i < look.FilledCells, isFilledWithItems = i < look.FilledCellsWithItems;
            SKColor cellColour = isFilled && isFilledWithItems ? colour : isFilledWithItems ? Colours.Green : isFilled ? Colours.Red : Colours.Of("#3D3390");
            SKPath cellPath = Shapes.SlantedBox(i * cellWidth, 0, cellWidth + h * Shapes.Slant - 2.5f, h, 2);
            float shineOpacity = i < Math.Max(look.FilledCells, look.FilledCellsWithItems) ? .35f : .06f;
            pen.Fill(cellPath, cellColour);
            pen.DrawClipped(cellPath, () => pen.FillBox(i * cellWidth, 0, cellWidth + 9, h * .38f, Colours.White.WithOpacity(shineOpacity)));
        }
    }

    private void DrawRoundMeterPart(in ControlLook look, SKColor colour)
    {
        float radius = look.Width / 2;
        SKPath disc = Shapes.Circle(radius, radius, radius);
        if (look.Variant == FillPart)
        {
            pen.Fill(disc, colour);
            pen.DrawClipped(disc, () => pen.FillOval(radius * .75f, radius * .38f, radius * .6f, radius * .22f, Colours.White.WithOpacity(.35f)));
            return;
        }
        pen.DrawLine(disc.Moved(0, 5), Colours.Ink.WithOpacity(.5f), 9);
        if (look.State.HasFlag(ControlState.Chosen)) pen.DrawLine(disc, Colours.White, 17);
        pen.FillOutlined(disc, colour, 5);
    }
}
