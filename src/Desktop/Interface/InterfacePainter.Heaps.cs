using System.Numerics;
using Strovia.Engine;

namespace Strovia.Desktop.Interface;

/// <summary>
/// Keeps the bars above the heads of a crowd from covering each other: the higher one moves up, but the player's own stays with its fighter.
/// </summary>
internal sealed partial class InterfacePainter
{
    /// <summary>The share of its way that a bar moves with each frame.</summary>
    private const float Rising = .2f;

    /// <summary>A bar begins to rise before it touches another, so that it needn't jump.</summary>
    private const float Early = 1.4f;

    private static readonly Comparison<(Canvas Bar, Vector2 Place)> ownFirst = static (a, b) =>
        a.Bar.Order != b.Bar.Order ? b.Bar.Order.CompareTo(a.Bar.Order) : (b.Place.Y - b.Bar.Raised).CompareTo(a.Place.Y - a.Bar.Raised);

    private readonly List<(Canvas Bar, Vector2 Place)> heap = [];

    /// <param name="scene">Turns places of the scene into window pixels.</param>
    private void MakeRoom(in Matrix3x2 scene)
    {
        heap.Clear();
        for (int i = 0; i < Canvas.Shown.Count; i++)
            if (Canvas.Shown[i] is { IsInScene: true } bar && bar.node.Children is [{ Active: true }, ..])
                heap.Add((bar, PlaceOf(bar, scene)));
        heap.Sort(ownFirst);
        for (int i = 0; i < heap.Count; i++)
        {
            var (bar, place) = heap[i];
            bar.Raised += (place.Y - FreeAbove(i, place, Early) - bar.Raised) * Rising;
            place.Y -= bar.Raised;
            float free = FreeAbove(i, place, 1);                // where that isn't enough, it jumps
            bar.Raised += place.Y - free;
            heap[i] = (bar, place with { Y = free });
        }
    }

    /// <summary>In units of the interface. The bar of a fighter beside the window stays at its edge.</summary>
    private Vector2 PlaceOf(Canvas canvas, in Matrix3x2 scene)
    {
        Vector2 place = Vector2.Transform(new(canvas.node.Position.x, canvas.node.Position.y), scene) / pictures.Scale;
        float half = canvas.Size.x / 2, width = Services.Device.Screen.x / pictures.Scale;
        return half > 0 ? place with { X = Math.Clamp(place.X, half, width - half) } : place;
    }

    /// <summary>The lowest place, from its own on, at which a bar covers none of those that were placed before.</summary>
    /// <param name="early">How much wider than they are bars count.</param>
    private float FreeAbove(int index, Vector2 place, float early)
    {
        Vec2 size = heap[index].Bar.Size;
        for (int below = 0; below < index; below++)
        {
            var (other, taken) = heap[below];
            if (MathF.Abs(place.X - taken.X) >= size.x * early || place.Y >= taken.Y + size.y || place.Y <= taken.Y - other.Size.y) continue;
            place.Y = taken.Y - other.Size.y;
            below = -1;
        }
        return place.Y;
    }
}
