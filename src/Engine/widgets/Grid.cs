namespace Strovia.Engine;

/// <summary>
/// Sets the shown children of its node in rows from the upper left, and makes the node as high as they need. Children hidden by
/// a scale of zero keep their place.
/// </summary>
public sealed class Grid : Component
{
    public int Columns = 1;
    public Vec2 CellSize, Gap;
    /// <summary>Room at the left and at the top, for rings around the first controls.</summary>
    public Vec2 Margin;
    /// <summary>Each row starts this much further left than the one above, along the slant of the panels.</summary>
    public float RowShift;

    internal void Arrange()
    {
        int count = 0;
        for (int i = 0; i < node.Children.Count; i++)
        {
            Node child = node.Children[i];
            if (!child.Active || child.Get<Rect>() is not { } rect) continue;
            int column = count % Columns, row = count / Columns;
            count++;
            rect.AnchorMin = rect.AnchorMax = new(0, 1);
            rect.Size = CellSize;
            rect.Position = new(
                Margin.x + column * (CellSize.x + Gap.x) + CellSize.x * rect.Pivot.x - row * RowShift,
                -Margin.y - row * (CellSize.y + Gap.y) - CellSize.y * (1 - rect.Pivot.y));
        }
        int rows = (count + Columns - 1) / Columns;
        if (Get<Rect>() is { } gridRect) gridRect.Size = gridRect.Size with { y = 2 * Margin.y + Math.Max(0, rows * (CellSize.y + Gap.y) - Gap.y) };
    }
}
