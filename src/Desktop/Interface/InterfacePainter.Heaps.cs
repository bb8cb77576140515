using System.Numerics;
using Strovia.Engine;

namespace Strovia.Desktop.Interface;

/// <summary>
/// Above the heads of a crowd one bar would lie on the other. Whichever is higher makes room upward, but for the player's own, which stays with him.
/// </summary>
internal sealed partial class InterfacePainter
{
    /// <summary>So much of its way a bar goes with each picture.</summary>
    private const float Rising = .2f;

    private static readonly Comparison<(Canvas Bar, Vector2 Place)> ownFirst = static (a, b) =>
        a.Bar.Order != b.Bar.Order ? b.Bar.Order.CompareTo(a.Bar.Order) : (b.Place.Y - b.Bar.Raised).CompareTo(a.Place.Y - a.Bar.Raised);

    private readonly List<(Canvas Bar, Vector2 Place)> heap = [];

    /// <param name="scene">Turns places of the scene into window pixels.</param>
    private void MakeRoom(in Matrix3x2 scene)
    {
        heap.Clear();
        for (int i = 0; i < Canvas.Shown.Count; i++)
            if (Canvas.Shown[i] is { IsInScene: true } bar && bar.node.Children is [{ Active: true }, ..])
                heap.Add((bar, Vector2.Transform(new(bar.node.Position.x, bar.node.Position.y), scene) / pictures.Scale));
        heap.Sort(ownFirst);
        for (int i = 0; i < heap.Count; i++)
        {
            var (bar, place) = heap[i];
            Vector2 free = place;
            for (int below = 0; below < i; below++)
            {
                var (other, taken) = heap[below];
                if (MathF.Abs(free.X - taken.X) >= bar.Size.x || free.Y >= taken.Y + bar.Size.y || free.Y <= taken.Y - other.Size.y) continue;
                free.Y = taken.Y - other.Size.y;
                below = -1;
            }
            heap[i] = (bar, free);
            bar.Raised += (place.Y - free.Y - bar.Raised) * Rising;
        }
    }
}
