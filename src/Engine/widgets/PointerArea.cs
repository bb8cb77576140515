namespace Strovia.Engine;

/// <summary>A surface that hears the pointer itself, such as a touch pad or a map. Places and ways are in canvas units.</summary>
public sealed class PointerArea : Component
{
    public event Action<Vec2>? Down, Up, Click;
    /// <summary>Where the pointer is, and how far it came since the last picture.</summary>
    public event Action<Vec2, Vec2>? Drag;

    internal void OnDown(Vec2 at) => Down?.Invoke(at);
    internal void OnDrag(Vec2 at, Vec2 moved) => Drag?.Invoke(at, moved);
    internal void OnUp(Vec2 at, bool isClick)
    {
        Up?.Invoke(at);
        if (isClick) Click?.Invoke(at);
    }
}
